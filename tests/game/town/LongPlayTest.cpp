#include <cmath>
#include <cstdlib>

#include "game/world/bots/PlayerAI.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleEnter.h"
#include "platform/core/Random.h"
#include "platform/input/Input.h"
#include "platform/resources/Resources.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

/// Somebody who hits the keys at random.
class WildPlayer {
public:
    void Act() {
        auto& keys = Input::Current();
        for (auto key : {Key::W, Key::A, Key::S, Key::D, Key::F, Key::Space}) keys.Release(key);
        auto isDriving = PlayerInteraction::PlayerInVehicle();
        if (!isDriving && IsOneOf(8)) {
            StandBesideCar();
            wantsIn = true;
            return;
        }
        if (IsOneOf(isDriving ? 20 : 3)) keys.Tap(Key::E);
        if (IsOneOf(15)) keys.Tap(Key::T);
        auto place = Player::Instance->Get()->Owner().Position();
        auto isCaught = (place - std::exchange(before, place)).Length() < 0.5f;
        if (isDriving && isCaught && backing == 0) backing = 3;
        if (backing > 0) --backing;
        if (!IsOneOf(5)) keys.Press(backing > 0 || IsOneOf(8) ? Key::S : Key::W);
        if (IsOneOf(3)) keys.Press(IsOneOf(2) ? Key::A : Key::D);
        if (IsOneOf(5)) keys.Press(IsOneOf(2) ? Key::F : Key::Space);
    }

    /// A moment later: cars don't wait for him, and he doesn't only drive in circles.
    void GoOn() {
        auto& keys = Input::Current();
        if (std::exchange(wantsIn, false)) keys.Tap(Key::E);
        if (!PlayerInteraction::PlayerInVehicle()) return;
        keys.Release(Key::A);
        keys.Release(Key::D);
    }

private:
    /// The nearest one; he'd rarely find one by chance.
    static void StandBesideCar() {
        auto& player = *Player::Instance->Get();
        auto from = player.Owner().Position();
        const SceneObject* car = nullptr;
        for (auto zone : World::Current().FindAll<VehicleEnter>()) {
            auto& place = zone->Owner();
            if (zone->CanPlayerEnter() &&
                (!car || (place.Position() - from).Length() < (car->Position() - from).Length()))
                car = &place;
        }
        if (!car || !player.playerInteraction || player.healthModule->IsLying()) return;
        player.Teleport(car->Position() + car->Rotation() * Vector3{-2.2f, -1.2f, 0});
    }

    bool IsOneOf(int many) { return chance.Range(0, many) == 0; }
    Random chance{7};
    bool wantsIn = false;
    Vector3 before;
    int backing = 0;  ///< seconds
};

/// Of what a minute of play leaves in the town.
size_t CountObjects() {
    size_t count = 0;
    for (auto& scene : World::Current().Scenes()) {
        for (auto root : scene->Roots()) count += root->FindAllBelow<Component>(true).size();
    }
    return count;
}

/// VELTRANE_MINUTES=10 plays for longer.
TEST_F(TownTest, WildPlayBreaksNothing) {
    auto asked = std::getenv("VELTRANE_MINUTES");
    auto minutes = asked ? std::atoi(asked) : 1;
    ASSERT_TRUE(app.Start("Drive"));
    World::Current().Copy(*Resources::Current().LoadTemplate("People/Crowd"));
    Pass(3s);
    WildPlayer hands;
    size_t first = 0;
    int driven = 0;      // seconds
    float farthest = 0;  // metres from where he began
    auto start = Player::Instance->Get()->Owner().Position();
    for (int minute = 0; minute < minutes; ++minute) {
        for (int second = 0; second < 60; ++second) {
            hands.Act();
            Pass(200ms);
            hands.GoOn();
            Pass(800ms);
            auto player = Player::Instance->Get();
            ASSERT_TRUE(player);
            player->healthModule->currentHealth = player->healthModule->maxHealth;
            auto place = player->Owner().Position();
            driven += PlayerInteraction::PlayerInVehicle();
            farthest = std::max(farthest, (place - start).Length());
            ASSERT_TRUE(std::isfinite(place.x) && place.y > -8 && place.y < 80)
                << "after " << minute * 60 + second << " s at " << place.x << " " << place.y << " "
                << place.z;
        }
        auto now = CountObjects();
        if (minute == 0) first = now;
        RecordProperty("Components after minute " + std::to_string(minute + 1), std::to_string(now));
        EXPECT_LT(now, first * 3 / 2) << "after " << minute + 1 << " minutes";
    }
    RecordProperty("Seconds in vehicles", driven);
    RecordProperty("Metres from the start", static_cast<int>(farthest));
    EXPECT_GT(driven, 5);
    EXPECT_GT(farthest, 30);
    EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
}

}  // namespace
}  // namespace Game
