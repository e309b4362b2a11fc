#include "tests/game/town/Logbook.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "game/missions/MissionPath.h"
#include "game/world/bots/TrafficCar.h"
#include "game/world/people/Health.h"
#include "game/world/people/MMAModule.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/animation/Animator.h"
#include "platform/core/Text.h"
#include "platform/desktop/Window.h"
#include "platform/files/Files.h"
#include "platform/fonts/Font.h"
#include "platform/physics/Body.h"
#include "platform/render/Scenery.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

float SpeedOf(const SceneObject& car) {
    auto body = car.Find<Body>();
    return body ? body->Velocity().Length() * 3.6f : 0;
}

}  // namespace

Logbook::Logbook(App& app) : isTraced(std::getenv("AUTOPILOT_TRACE")) {
    auto pictures = std::getenv("AUTOPILOT_PICTURES");
    if (!pictures) return;
    folder = pictures;
    std::filesystem::create_directories(folder);
    Font::SetDefault(Resources::Current().LoadFont("fonts/DejaVuSans"));
    window = std::make_unique<Window>(app, "Autopilot", Window::Place::Offscreen);
    Scenery::Current().quality = PictureQuality::High;
}

Logbook::~Logbook() = default;

void Logbook::Look(const std::string& mission, double seconds, int part, Pilot& pilot) {
    constexpr int BetweenPictures = 40;
    auto isNewPart = std::exchange(seenPart, part) != part;
    if (window && (isNewPart || looks % BetweenPictures == BetweenPictures / 2))
        Photograph(mission, seconds, part);
    if (isTraced && looks % 20 == 0) {
        TellPlace(seconds, part, pilot);
        TellOthers(pilot);
    }
    if (isTraced && looks % 200 == 199) TellTraffic();
    if (isTraced) TellCrash(seconds);
    ++looks;
}

void Logbook::Photograph(const std::string& mission, double seconds, int part) {
    window->Draw();
    auto name = Format("{0}/{1}_{2:D3}_part_{3}.png", folder, mission, int32_t(seconds), int32_t(part));
    Files::Write(name, window->LastFrame()->EncodePng());
}

void Logbook::TellPlace(double seconds, int part, Pilot& pilot) const {
    auto place = Hands::Place();
    auto car = Hands::Car();
    auto vehicle = Hands::Vehicle();
    std::printf("   %5.1f part %d at %.0f %.1f %.0f %s %.0f km/h health %.0f stuck %d", seconds, part,
                place.x, place.y, place.z, vehicle ? vehicle->Name().c_str() : "on foot",
                vehicle ? SpeedOf(*vehicle) : 0, Player::Instance->Get()->healthModule->currentHealth,
                pilot.hands.timesStuck);
    auto& enemy = pilot.enemy;
    if (pilot.standing > 0)
        std::printf(" against %td, at %.1f %.1f %.1f", pilot.standing, enemy.x, enemy.y, enemy.z);
    if (car) std::printf(" (car %d)", car->Find<VehicleHealth>()->currentHealth);
    auto goal = *MissionPath::missionPosition;
    std::printf(" arrow %.0f %.0f %s %s\n", goal.x, goal.z,
                std::string(Player::Instance->Get()->animator->State()).c_str(),
                std::exchange(pilot.hands.obstacle, {}).c_str());
}

void Logbook::TellOthers(const Pilot& pilot) const {
    for (auto car : World::Current().FindAll<VehicleSync>()) {
        if (car->_aiPlayers.empty()) continue;
        auto place = car->Owner().Position();
        auto health = car->Find<VehicleHealth>();
        std::printf("      %s at %.0f %.0f, %.0f km/h, health %d, %d bullets\n", car->Owner().Name().c_str(),
                    place.x, place.z, SpeedOf(car->Owner()), health->currentHealth, health->bulletsHit);
    }
    auto& fists = *Player::Instance->Get()->mmaModule;
    if (pilot.standing > 0 && !Hands::Car())
        std::printf("      fists: hitting %d, enabled %d, against %s, %s\n", fists.isHitting,
                    fists.moduleEnabled, fists.enemy ? fists.enemy->Owner().Name().c_str() : "nobody",
                    std::string(Player::Instance->Get()->animator->State()).c_str());
}

void Logbook::TellTraffic() const {
    for (auto car : World::Current().FindAll<TrafficCar>()) {
        auto place = car->Owner().Position();
        if ((place - Hands::Place()).Length() < 100)
            std::printf("      %s %.1f %.1f heading %.0f, %.0f km/h\n", car->Owner().Name().c_str(), place.x,
                        place.z, car->Owner().Rotation().ToEuler().y, SpeedOf(car->Owner()));
    }
}

void Logbook::TellCrash(double seconds) {
    constexpr int Hard = 8;
    auto car = Hands::Car();
    auto health = car ? car->Find<VehicleHealth>()->currentHealth : 0;
    if (car && carHealth - health > Hard)
        std::printf("   %5.1f crash from %d to %d: %s\n", seconds, carHealth, health,
                    Hands::Around().c_str());
    carHealth = health;
    auto& self = *Player::Instance->Get()->healthModule;
    if (own - self.currentHealth > 3 * Hard)
        std::printf("   %5.1f hurt from %.0f to %.0f: %s\n", seconds, own, self.currentHealth,
                    Hands::Around().c_str());
    own = self.currentHealth;
}

}  // namespace Game
