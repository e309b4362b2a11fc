#include "game/world/bots/AISensor.h"
#include "game/world/bots/CarAI.h"
#include "game/world/bots/CarHorn.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/animation/Animator.h"
#include "tests/game/world/bots/BotsTest.h"

namespace Game {
namespace {

class PlayerAIVehicleUseTest : public BotsTest {
protected:
    VehicleSync& MakeCar(const Vector3& place = {0, 0.2f, 10}) {
        auto object = World::Current().Copy(*assets.LoadTemplate("Game/Vehicles/Sedan"));
        object->SetPosition(place);
        object->SetActive(true);
        return *object->Find<VehicleSync>();
    }

    /// Creates a bot that has got into the car and drives it.
    PlayerAI& MakeDriver(VehicleSync& car, bool goesOn = false) {
        auto& mind = MakeMind({-3, 0, 10});
        mind._targetedVehicle = &car;
        mind.runToWaypointAfterOutOfVehicle = goesOn;
        mind.forceRunning = true;
        for (int i = 0; i < 100 && !car._seats[0].PlayerSitting(); ++i) app.Advance(100ms);
        EXPECT_EQ(car._seats[0].Player(), &mind.Owner());
        return mind;
    }
};

TEST_F(PlayerAIVehicleUseTest, ABotTakesTheWheelAndDrivesOff) {
    auto& car = MakeCar();
    car._carAI->SetWaypoint(&MakeWaypoint({0, 0, 80}));
    auto& mind = MakeDriver(car);
    EXPECT_TRUE(mind.playerInteraction()->inVehicle());
    app.Advance(5s);
    EXPECT_GT(car.Owner().Position().z, 20);
    EXPECT_LT(Between(mind, car), 2);
}

TEST_F(PlayerAIVehicleUseTest, NobodyDrivesToAWaypointThatHasGone) {
    auto& car = MakeCar();
    auto &here = MakeWaypoint({0, 0, 10}), &gone = MakeWaypoint({0, 0, 40}), &next = MakeWaypoint({0, 0, 60});
    here.nextWaypoints = {&gone, &next};
    app.Advance(20ms);
    gone.Owner().DestroyNow();
    for (int i = 0; i < 10; ++i) {
        here.OnEnter(*car.Find<Collider>());
        EXPECT_EQ(car._carAI->currentWaypoint, &next.Owner());
    }
}

TEST_F(PlayerAIVehicleUseTest, EachCarHonksItself) {
    MakeCar();
    auto& car = MakeCar({6, 0.2f, 10});
    auto& sensor = *car.Owner().FindBelow<AISensor>();
    sensor.Horn(0, sensor.Owner().Position(), {}, sensor.Owner().Name());
    app.Advance(100ms);
    auto sound = World::Current().FindByName("CarHornAudio");
    ASSERT_TRUE(sound);
    EXPECT_TRUE(sound->IsBelow(car.Owner()));
}

TEST_F(PlayerAIVehicleUseTest, AHornWithoutACarIsGivenUp) {
    auto& car = MakeCar();
    app.Advance(20ms);
    car.Owner().FindBelow<AISensor>()->Horn(0, {}, {}, "Nobody");
    EXPECT_TRUE(World::Current().FindAny<CarHorn>());
    app.Advance(6s);
    EXPECT_FALSE(World::Current().FindAny<CarHorn>());
}

TEST_F(PlayerAIVehicleUseTest, TheLastFreeSeatIsWanted) {
    auto& car = MakeCar();
    app.Advance(40ms);
    auto& mind = MakeMind({-8, 0, 10});
    std::vector<PlayerInteraction*> passengers;
    for (auto taken : {4, 3, 0}) {
        while (passengers.size() < 4 - size_t(taken)) {
            auto& seat = car._seats[3 - passengers.size()];
            passengers.push_back(MakeMind({0, 0, -20}).playerInteraction());
            passengers.back()->Take(car, seat, Ride::Stage::Seated);
        }
        mind.seatID = -1;
        mind.GetInTheVehicle(&car, true);
        EXPECT_EQ(mind.seatID, taken - 1);
    }
}

TEST_F(PlayerAIVehicleUseTest, WhoIsDraggedOutRunsOnFromWaypointToWaypoint) {
    auto &first = MakeWaypoint({-20, 0, 10}), &second = MakeWaypoint({-20, 0, 60});
    first.isCarWaypoint = second.isCarWaypoint = false;
    first.nextWaypoints = {Ref<AIWaypointSystem>(&second)};
    auto& car = MakeCar();
    auto& mind = MakeDriver(car, true);
    auto& player = MakePlayer({-3, 0, 10});
    player.playerInteraction->GetInVehicle(&car);
    app.Advance(12s);
    EXPECT_EQ(car._seats[0].Player(), &player.Owner());
    EXPECT_EQ(mind.CurrentAction, Action::Running);
    EXPECT_FALSE(mind.playerInteraction()->inVehicle());
    EXPECT_GT(mind.Owner().Position().z, 30);
}

TEST_F(PlayerAIVehicleUseTest, ADriverWhoIsPunchedAfterwardsFightsBack) {
    auto& car = MakeCar();
    auto& mind = MakeDriver(car, true);
    auto& player = MakePlayer({-3, 0, 10});
    car.RequesExitingAll();
    app.Advance(2s);
    player.Owner().SetPosition(mind.Owner().Position() + Vector3{-1.2f, 0, 0});
    mind.health->TakeDamage(1, AttackType::MMA, {}, true);
    for (int i = 0; i < 20 && player.currentHealth == player.maxHealth; ++i) app.Advance(500ms);
    EXPECT_LT(player.currentHealth, player.maxHealth);
}

TEST_F(PlayerAIVehicleUseTest, OthersRunToTheFallbackPointOrStayForGood) {
    auto refuge = World::Current().Create("Refuge");
    refuge->SetTag("BOTWAYPOINT");
    refuge->SetPosition({-25, 0, 10});
    for (auto stays : {false, true}) {
        auto& car = MakeCar();
        auto& mind = MakeDriver(car);
        mind.stopAfterOutOfVehicle = stays;
        mind.ForceExitVehicle();
        app.Advance(10s);
        EXPECT_FALSE(mind.playerInteraction()->inVehicle());
        EXPECT_EQ((mind.Owner().Position() - refuge->Position()).Length() < 2, !stays);
        EXPECT_EQ(Between(mind, car) < 4, stays);
        mind.Owner().Destroy();
        car.Owner().Destroy();
        app.Advance(40ms);
    }
}

TEST_F(PlayerAIVehicleUseTest, TheLimbsOfTheFallenDontWearTheCarOut) {
    auto& car = MakeCar({0, 0.2f, 0});
    auto& first = MakeMind({0, 0, 12});
    for (auto mind : {&first, &MakeMind({0, 0, 16}), &MakeMind({0, 0, 20})}) mind->forceIdle = true;
    MakePlayer({-3, 0, 0}).playerInteraction->GetInVehicle(&car);
    app.Advance(2s);
    auto health = car.Find<VehicleHealth>();
    auto before = health->currentHealth;
    for (int i = 0; i < 10; ++i) {
        car._rigidBody->SetVelocity({0, 0, 9});
        app.Advance(200ms);
    }
    EXPECT_TRUE(first.health->IsUnconscious());
    EXPECT_GE(health->currentHealth, before - 3);
}

TEST_F(PlayerAIVehicleUseTest, HandsAreUpUntilTheFearEnds) {
    auto& mind = MakeMind({0, 0, 5});
    mind.forceIdle = true;
    app.Advance(40ms);
    mind.HandsUp();
    mind.HasHandsUp = true;
    mind.EndHandsUpRoutine();
    app.Advance(3s);
    EXPECT_EQ(mind.animator()->State(2), "HandsUp");
    EXPECT_EQ(mind.animator()->LayerWeight(2), 1);
    app.Advance(200ms);
    EXPECT_FALSE(mind.HasHandsUp);
    EXPECT_EQ(mind.animator()->LayerWeight(2), 0);
}

}  // namespace
}  // namespace Game
