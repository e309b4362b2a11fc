#include <cstdlib>
#include <random>

#include "game/shell/hud/IndicatorHintArrow.h"
#include "game/shell/windows/ResultsWindow.h"
#include "game/world/companions/EmoteWheel.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/controls/GameInput.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/people/ThirdPersonController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/Vehicle.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/animation/Animator.h"
#include "platform/physics/Ragdoll.h"
#include "platform/physics/Walker.h"
#include "platform/render/Camera.h"
#include "platform/resources/Resources.h"
#include "tests/game/town/Hands.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

/// Random accidents in, at and under vehicles. After all of them, the player must be free to move again.
class MishapsTest : public TownTest {
protected:
    bool IsOneOf(int many) { return chance() % static_cast<unsigned>(many) == 0; }

    VehicleSync* AnyCar() {
        std::vector<VehicleSync*> cars;
        for (auto car : World::Current().FindAll<VehicleSync>(true)) {
            if ((car->Owner().Position() - me->Owner().Position()).Length() < 40) cars.push_back(car);
        }
        return cars.empty() ? nullptr : cars[chance() % cars.size()];
    }
    PlayerInteraction* AnyBot() {
        std::vector<PlayerInteraction*> bots;
        for (auto person : World::Current().FindAll<PlayerInteraction>()) {
            if (!person->IsPlayer()) bots.push_back(person);
        }
        return bots.empty() ? nullptr : bots[chance() % bots.size()];
    }

    void Befall() {
        auto& own = *me->playerInteraction;
        auto car = AnyCar();
        auto bot = AnyBot();
        auto event = chance() % 16;
        story += " " + std::to_string(event);
        if (event < 4) own.GetInVehicle(own.inVehicle() ? nullptr : car);
        if (event == 4 || event == 5) own.GetOutVehicle();
        if (event == 6) me->Teleport({-20, 0.1f, 5});
        if (event == 7) me->healthModule->TakeDamage(30, AttackType::CarExploded, {}, false);
        if (event == 8 && car && IsOneOf(3)) car->Find<VehicleHealth>()->DestroyVehicle();
        if (event == 9 && car && bot) car->RequestEntering(0, *bot, false, false, false);
        if (event == 10 && bot) bot->RequestExiting();
        if (event == 11 && bot) bot->Find<Health>()->TakeDamage(20, AttackType::Car, {0, 0, 1}, true);
        if (event == 12 && bot && IsOneOf(4)) own.Handcuff(bot);
        if (event == 13 && bot && IsOneOf(4)) bot->Find<Health>()->TakeDamage(500, AttackType::Gun, {}, true);
        if (event == 14 && own._myVehicle()) own._myVehicle()->Find<Body>()->SetVelocity({0, 0, 12});
        if (event == 15 && bot) bot->InstantExitVehicle();
        me->healthModule->currentHealth = me->healthModule->maxHealth;
    }

    /// Describes what still holds a player who stands on his feet. Empty if nothing does.
    std::string FindHolds() const {
        auto& own = *me->playerInteraction;
        std::string holds;
        auto need = [&](bool isSo, const char* otherwise) {
            if (!isSo) holds += std::string(otherwise) + "; ";
        };
        for (auto car : World::Current().FindAll<VehicleSync>(true)) {
            need(car->GetSeatIDPlayer(own) < 0, "a seat is his");
            need(!car->isPlayerInside(), "a car believes him inside");
            need(!car->_vehicle || !car->_vehicle->canDrive, "a car obeys him");
        }
        need(!own.inVehicle() && !own._myVehicle() && !own._transformToStickTo(), "in a vehicle");
        need(!PlayerInteraction::PlayerInVehicle(), "in a vehicle for all");
        need(!me->Find<PlayerInventoryModule>()->inCar(), "no free hands");
        need(!IndicatorHintArrow::hideIndicator, "no arrow");
        need(me->healthModule && !me->healthModule->IsLying(), "lying");
        need(me->Find<Animator>()->IsEnabled(), "not animated");
        need(me->Find<Walker>()->IsActive(), "no walker");
        need(me->thirdPersonController->IsEnabled(), "no control");
        need(!me->Owner().FindBelow<Ragdoll>(true)->IsFallen(), "limp");
        auto cameras = CameraManager::Ins->Get();
        need(cameras->playerCamera->IsEnabled() && !cameras->vehicleCamera->IsEnabled(), "wrong camera");
        return holds;
    }

    float Walk() {
        me->Teleport({-35, 0.1f, 30});
        Pass(400ms);
        auto from = me->Owner().Position();
        GameInput::Ins->Get()->ChangelMoveInput({0, 1});
        Pass(1s);
        GameInput::Ins->Get()->ChangelMoveInput({});
        return (me->Owner().Position() - from).Length();
    }

    std::mt19937 chance;
    Ref<Player> me;
    std::string story;
};

/// PLAY_ROUNDS sets the number of rounds.
TEST_F(MishapsTest, LeaveThePlayerFree) {
    auto asked = std::getenv("PLAY_ROUNDS");
    auto first = asked ? 0 : 12, end = asked ? std::atoi(asked) : 15;
    ASSERT_TRUE(app.Start("Workbench/Cars"));
    Pass(1s);
    for (int round = first; round < end; ++round) {
        if (round % 6 == 0) {  // every sixth round starts with new cars
            ASSERT_TRUE(World::Current().LoadNow("Workbench/Cars"));
            Pass(1s);
            me = Player::Instance->Get();
        }
        story = "round " + std::to_string(round) + ":";
        chance.seed(static_cast<unsigned>(round));
        for (int i = 0; i < 12; ++i) {
            Befall();
            Pass(std::chrono::milliseconds(40 << chance() % 8));
        }
        Pass(6s);
        me->playerInteraction->GetOutVehicle();
        Pass(14s);
        EXPECT_EQ(FindHolds(), "") << story;
        EXPECT_GT(Walk(), 2) << story;
        EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty()) << story;
        log.Clear();
    }
}

/// Whatever they were doing, the dead fall where they were, nothing holds them, and their cars stop.
TEST_F(MishapsTest, TheDeadLieOnTheGround) {
    struct Moment {
        const char* name;
        std::function<void()> begin;
        std::chrono::milliseconds after;
    };
    auto input = [] { return GameInput::Ins->Get(); };
    auto own = [&] { return me->playerInteraction.Get(); };
    auto car = [&](bool isDriven) {
        for (auto each : World::Current().FindAll<VehicleSync>()) {
            if (!each->_seats.empty() && bool(each->_seats[0].Player()) == isDriven) return each;
        }
        return static_cast<VehicleSync*>(nullptr);
    };
    auto drive = [&](float speed) {
        own()->GetInVehicle(car(false));
        Pass(4s);
        own()->_myVehicle()->Find<Body>()->SetVelocity(own()->_myVehicle()->Owner().Rotation() *
                                                       Vector3{0, 0, speed});
    };
    const std::vector<Moment> moments{
        {"standing", [] {}, 100ms},
        {"running", [&] { input()->ChangelMoveInput(Vector2(0, 1)); }, 1s},
        {"falling", [&] { me->Teleport(Vector3(-20, 12, 5)); }, 400ms},
        {"aiming", [&] { input()->ChangelAimInput(true); }, 500ms},
        {"punching", [&] { input()->ChangeBeatInput(true); }, 200ms},
        {"dancing", [&] { World::Current().FindAny<EmoteWheel>()->PlayEmote("Dance", 5, false); }, 1s},
        {"putting handcuffs on", [&] { own()->Handcuff(AnyBot()); }, 1s},
        {"getting in", [&] { own()->GetInVehicle(car(false)); }, 600ms},
        {"dragging a driver out", [&] { own()->GetInVehicle(car(true)); }, 1500ms},
        {"sitting", [&] { drive(0); }, 100ms},
        {"driving", [&] { drive(15); }, 100ms},
        {"getting out", [&] { drive(0), own()->GetOutVehicle(); }, 500ms},
        {"jumping out", [&] { drive(15), Pass(100ms), own()->GetOutVehicle(); }, 300ms},
        {"lying", [&] { drive(15), Pass(100ms), own()->GetOutVehicle(); }, 1500ms},
        {"getting up", [&] { me->healthModule->FallFromVehicle(1, {}); }, 3s},
        {"being dragged out", [&] { drive(0), own()->_myVehicle()->RequestExiting(*own(), true); }, 700ms},
        {"flying", [&] { me->healthModule->TakeDamage(1, AttackType::CarExploded, {}, false); }, 700ms},
    };
    ASSERT_TRUE(app.Start("Workbench/Cars"));
    for (auto& [name, begin, after] : moments) {
        ASSERT_TRUE(World::Current().LoadNow("Workbench/Cars"));
        Pass(1s);
        me = Player::Instance->Get();
        begin();
        Pass(after);
        me->healthModule->TakeDamage(1000, AttackType::Gun, {}, false);
        auto limbs = me->Owner().FindBelow<Ragdoll>(true);
        auto hips = me->healthModule->ragdollMainRigidbody.Get();
        Pass(5s);
        EXPECT_TRUE(limbs->IsFallen()) << name;
        EXPECT_LT(hips->Position().y, 0.5f) << name;
        EXPECT_TRUE(limbs->IsSlowerThan(0.5f)) << name;
        for (auto each : World::Current().FindAll<VehicleSync>(true)) {
            EXPECT_FALSE(each->isPlayerInside() || each->GetSeatIDPlayer(*own()) >= 0) << name;
            EXPECT_FALSE(each->_vehicle && each->_vehicle->canDrive) << name;
        }
        EXPECT_FALSE(PlayerInteraction::PlayerInVehicle()) << name;
    }
}

/// Players on foot climb out of the water, and cars are towed out.
TEST_F(MishapsTest, TheHarbourEndsNothing) {
    constexpr Vector3 InWater{-225.7f, -1.3f, -76.6f}, BesideTheBeach{-204.5f, -1.3f, -51};
    ASSERT_TRUE(app.Start("Town"));
    Pass(1s);
    auto& player = *Player::Instance->Get();
    for (auto& place : {BesideTheBeach, InWater}) {
        player.Teleport(place);
        Pass(2s);
        EXPECT_FALSE(ResultsWindow::IsShown);
    }
    auto car = World::Current().Copy(*Resources::Current().LoadTemplate("Game/Vehicles/Sedan"));
    car->SetPosition(InWater);
    player.playerInteraction->GetInVehicle(car->Find<VehicleSync>());
    Pass(4s);
    EXPECT_GT(car->Position().y, -0.1f);
    EXPECT_EQ(player.playerInteraction->_myVehicle(), car->Find<VehicleSync>());
    EXPECT_FALSE(ResultsWindow::IsShown);
}

TEST_F(MishapsTest, TheRiverIsLeftByItsSlipways) {
    ASSERT_TRUE(app.Start("Town"));
    Pass(1s);
    struct Way {
        Vector3 from, to;
    };
    for (auto& [from, to] :
         {Way{{-60, -1.3f, -184}, {-40, 0, -214}}, Way{{200, -1.3f, -200}, {180, 0, -168}}}) {
        Player::Instance->Get()->Teleport(from);
        Hands hands;
        for (int looks = 0; looks < 300 && Hands::Place().y < 0; ++looks) {
            hands.WalkTo(looks < 100 ? Vector3{to.x, 0, from.z} : to);
            Pass(100ms);
        }
        EXPECT_GT(Hands::Place().y, 0) << Hands::Place().x << ' ' << Hands::Place().z;
        EXPECT_FALSE(ResultsWindow::IsShown);
    }
}

}  // namespace
}  // namespace Game
