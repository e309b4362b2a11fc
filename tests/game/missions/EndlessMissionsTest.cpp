#include <algorithm>
#include <gmock/gmock.h>

#include "game/base/Remark.h"
#include "game/base/Smoothing.h"
#include "game/missions/EscortPace.h"
#include "game/missions/MissionGenericFight.h"
#include "game/missions/MissionGenericRacing.h"
#include "game/missions/RaceCaller.h"
#include "game/missions/RamTarget.h"
#include "game/missions/RivalPace.h"
#include "game/money/UpgradeController.h"
#include "game/shell/spare/MissionRacingFinishLineTrigger.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/CarAI.h"
#include "game/world/bots/CombatZone.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/CarController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/StartHold.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/cameras/CameraRig.h"
#include "platform/core/Random.h"
#include "platform/physics/Collider.h"
#include "tests/game/missions/MissionsTest.h"

namespace Game {
namespace {

using FightTest = MissionsTest;

template <class T>
T& Template(const char* name) {
    return *World::Current().CreateInactive(name)->Add<T>();
}

TEST_F(FightTest, BringsMoreAndStrongerPeopleTheFurtherOneIs) {
    auto& enemy = Template<PlayerAI>("Enemy");
    enemy.Owner().Add<Health>();
    auto& waypoint = Template<AIWaypointSystem>("Waypoint");
    for (auto [difficulty, count] :
         {std::pair{0.0f, 5}, {1 / 30.0f, 6}, {4 / 30.0f, 7}, {0.5f, 12}, {1.5f, 20}}) {
        auto& fight = Template<MissionGenericShooting>("Fight");
        auto& zone = Template<CombatZone>("Zone");
        fight.enemyTemplates = {&enemy};
        fight.waypoints = {&waypoint};
        fight.combatZone = &zone;
        fight.SetDifficulty(difficulty);
        fight.ActivateMission();
        EXPECT_EQ(zone.guards.size(), count) << difficulty;
        EXPECT_FALSE(zone.AllGuardsKnockedOver());
        for (auto& guard : zone.guards) {
            EXPECT_EQ(guard->botType, PlayerAI::BotTypeEnum::PatrolShooter);
            EXPECT_GE(guard->Find<Health>()->maxHealth, 100);
        }
        fight.Owner().DestroyNow();
    }
}

TEST_F(FightTest, ABulletLosesABoxingMatch) {
    auto& enemy = Template<PlayerAI>("Enemy");
    enemy.Owner().Add<Health>();
    auto& waypoint = Template<AIWaypointSystem>("Waypoint");
    auto& fight = Template<MissionGenericMMA>("Fight");
    fight.enemyTemplates = {&enemy};
    fight.waypoints = {&waypoint};
    fight.ActivateMission();
    fight.Owner().FindBelow<Health>()->OnHitByBullet.Run();
    EXPECT_TRUE(fight.isCompleted);
    EXPECT_TRUE(AreResultsShown());
    EXPECT_FALSE(Window<ResultsWindow>().isWin);
}

class RaceTest : public MissionsTest {
protected:
    RaceTest() {
        auto upgrades = World::Current().Create("Upgrades")->Add<UpgradeController>();
        upgrades->upgrades.resize(1);
        upgrades->upgrades[0].upgradeName = "turbo";
        upgrades->upgrades[0].upgradeCurve = Curve({{0, 0}, {3, 3}, {6, 6}});
        upgrades->OnCreate();
    }
    static CarController& MakeCar(const char* name) {
        auto& car = Template<CarController>(name);
        car.Owner().Add<CarAI>();
        return car;
    }
    static void SeatPlayer(VehicleSync& car) {
        auto& player = Player::Instance->Get()->Owner();
        auto interaction = player.Find<PlayerInteraction>();
        if (!interaction) interaction = player.Add<PlayerInteraction>();
        interaction->InstantExitVehicle();
        car._seats.resize(1);
        car.SeatAtOnce(*interaction);
    }
    static MissionGenericRacing& MakeRace(size_t rivals) {
        auto& race = Template<MissionGenericRacing>("Race");
        for (size_t i = 0; i < rivals; ++i) race.rivals.emplace_back(&MakeCar("Rival"));
        race.playerCar = &MakeCar("Car");
        return race;
    }
    static CarAI* StartRival(const std::vector<Vector3>& course, float strength = 1) {
        Ref<AIWaypointSystem> next;
        for (auto place = course.rbegin(); place != course.rend(); ++place) {
            auto corner = World::Current().Create("Corner")->Add<AIWaypointSystem>();
            corner->Owner().SetPosition(*place);
            if (next) corner->nextWaypoints = {next};
            next = corner;
        }
        auto& rival = MakeCar("Rival").Owner();
        rival.Find<CarAI>()->SetWaypoint(next);
        rival.Find<CarAI>()->AllowDriving();
        rival.Add<RivalPace>()->strength = strength;
        rival.SetActive(true);
        return rival.Find<CarAI>();
    }

    /// How the player drives: his speed in km/h, the place in metres where he stands for 20 seconds, and the
    /// factor for his speed in the last quarter.
    struct Drive {
        float speed, crash = 0, sprint = 1;
    };
    /// By how many metres the player is ahead after a sixth of the race and at its end.
    struct Lead {
        float early, end;
    };
    /// Lets the player race against a rival, for 1500 m straight ahead.
    Lead Race(const Drive& drive, float strength = 1) {
        constexpr float Step = 0.5f, Metres = 1500;
        Random::Current().Seed(1);  // the rival's lead at the finish is random
        std::vector<Vector3> course;
        for (float at = 0; at <= Metres; at += 250) course.push_back({0, 0, at});
        auto driver = StartRival(course, strength);
        driver->desiredSpeed = 100;
        PlayerInteraction::ChangeStatePlayerInOutVehicle(true);
        Lead lead{};
        float own = 0, players = 0, stood = 0, speed = 0;  // metres, seconds, m/s
        while (std::max(own, players) < Metres) {
            auto stands = drive.crash > 0 && players > drive.crash && stood < 20;
            if (stands) stood += Step;
            auto factor = stands ? 0 : players > 0.75f * Metres ? drive.sprint : 1;
            players += factor * drive.speed / 3.6f * Step;
            speed = MoveTowards(speed, driver->pace * driver->desiredSpeed / 3.6f, 4 * Step);
            own += speed * Step;
            driver->Owner().SetPosition({0, 0, own});
            Player::Instance->Get()->Owner().SetPosition({0, 0, players});
            Pass(Step);
            if (players < Metres / 6) lead.early = players - own;
        }
        driver->Owner().Destroy();
        lead.end = players - own;
        return lead;
    }
};

TEST_F(RaceTest, TheLastRivalIsTheFastest) {
    for (auto& speeds : {std::vector<float>{}, {150}, {100, 150}, {100, 125, 150}}) {
        auto& race = MakeRace(speeds.size());
        race.StartRace();
        for (size_t i = 0; i < speeds.size(); ++i) {
            auto driver = race.rivals[i]->Find<CarAI>();
            EXPECT_EQ(race.rivals[i]->maxSpeedKMH, speeds[i]);
            EXPECT_EQ(driver->desiredSpeed, speeds[i]);
            EXPECT_TRUE(driver->canDrive);
        }
    }
}

TEST_F(RaceTest, WhoHearsOfTheStartFindsTheRivalsOnTheirWay) {
    auto& race = MakeRace(1);
    auto driver = race.rivals[0]->Find<CarAI>();
    race.OnRaceStarting.calls = {{&driver->Owner(), driver, "StopDriving", {}}};
    race.StartRace();
    EXPECT_FALSE(driver->canDrive);
}

TEST_F(RaceTest, ThePlayerMayDriveWhenTheRaceStartsOrIsCancelled) {
    ASSERT_TRUE(GoOut());
    for (auto isCancelled : {false, true}) {
        auto& race = MakeRace(0);
        race.startDelay = 3;
        race.Owner().SetActive(true);
        race.StartRace();
        Pass(2);
        EXPECT_TRUE(StartHold::IsAnyTaken());
        isCancelled ? race.Owner().SetActive(false) : Pass(1.1);
        EXPECT_FALSE(StartHold::IsAnyTaken());
    }
}

TEST_F(RaceTest, EachOneWonAsksForMoreTurbo) {
    struct Case {
        int turbo, won;
        float speed, torque;
    };
    for (auto [turbo, won, speed, torque] :
         {Case{0, 0, 100, 500}, Case{3, 0, 125, 650}, Case{6, 0, 160, 900}, Case{6, 1, 100, 500}}) {
        UpgradeController::Instance->Get()->upgrades[0].SetUpgradeLevel(turbo);
        MissionGenericRacing::ComplatedRacesCount = won;
        auto& race = MakeRace(0);
        race.StartRace();
        EXPECT_EQ(race.playerCar->maxSpeedKMH, speed) << turbo;
        EXPECT_EQ(race.playerCar->motorForce, torque) << turbo;
        EXPECT_EQ(race.playerCar->brakingForce, torque * 10) << turbo;
    }
}

TEST_F(RaceTest, TurboBoughtInTheRacesCarCountsAtOnce) {
    auto& race = MakeRace(0);
    race.StartRace();
    UpgradeController::Instance->Get()->upgrades[0].IncreaseUpgrade(3);
    EXPECT_EQ(race.playerCar->maxSpeedKMH, 125);
}

TEST_F(RaceTest, ThePlayersDrivingDecidesWhoWins) {
    ASSERT_TRUE(GoOut());
    for (auto speed : {30.0f, 60.0f}) {
        auto even = Race({speed});
        EXPECT_NEAR(even.end, 0, 50) << "the rival is a match for everybody";
        EXPECT_GT(Race({.speed = speed, .sprint = 1.2f}).end, even.end + 10);
        EXPECT_NEAR(Race({.speed = speed, .crash = 300}).end, even.end, 30)
            << "an early crash can be made up for";
        EXPECT_LT(Race({.speed = speed, .crash = 1300}).end, -50) << "a late crash can't";
    }
}

TEST_F(RaceTest, RivalsDontDriveNoseToTail) {
    ASSERT_TRUE(GoOut());
    auto slowest = Race({60}, 0), fastest = Race({60}, 1);
    EXPECT_GT(slowest.early, fastest.early + 20);
    EXPECT_GT(slowest.end, fastest.end + 20);
}

TEST_F(RaceTest, TheNextTryIsEasier) {
    ASSERT_TRUE(GoOut());
    auto before = Race({60}).end;
    MissionController::defeats = 1;
    EXPECT_GT(Race({60}).end, before + 5);
}

TEST_F(RaceTest, TurboHelpsThePlayer) {
    ASSERT_TRUE(GoOut());
    auto& car = Template<VehicleSync>("Own");
    auto motor = car.Owner().Add<CarController>();
    car.Owner().SetActive(true);
    SeatPlayer(car);
    motor->maxSpeedKMH = 90;
    auto before = Race({50}).end;
    motor->maxSpeedKMH = 110;
    EXPECT_GT(Race({50}).end, before + 10);
}

TEST_F(RaceTest, RivalsBrakeForBendsAndWaitForNobodyWhoHasGivenUp) {
    ASSERT_TRUE(GoOut());
    auto driver = StartRival(
        {{0, 0, 0}, {0, 0, 200}, {0, 0, 210}, {0, 0, 220}, {10, 0, 220}, {20, 0, 220}, {300, 0, 220}});
    driver->desiredSpeed = 100;
    PlayerInteraction::ChangeStatePlayerInOutVehicle(false);
    Pass(1);
    EXPECT_EQ(driver->pace, 1) << "the player has left his car";
    driver->Owner().SetPosition({0, 0, 210});
    Pass(1);
    EXPECT_LT(driver->pace, 0.6f) << "a bend";
    PlayerInteraction::ChangeStatePlayerInOutVehicle(true);
    driver->Owner().SetPosition({100, 0, 220});
    Pass(10);
    EXPECT_LT(driver->pace, 0.2f) << "the player stands";

    auto before = driver->pace;
    GameState::IsPlayerAway = true;  // he is in a menu
    Pass(60);
    GameState::IsPlayerAway = false;
    Pass(1);
    EXPECT_EQ(driver->pace, before);
    EXPECT_TRUE(WaitFor([&] { return driver->pace == 1; }));
}

TEST_F(RaceTest, ACarThatIsChasedForLongGetsSlower) {
    ASSERT_TRUE(GoOut());
    std::vector<Ref<AIWaypointSystem>> corners;
    for (auto place : {Vector3{0, 0, 0}, {0, 0, 250}, {250, 0, 250}, {250, 0, 0}}) {
        corners.emplace_back(World::Current().Create("Corner")->Add<AIWaypointSystem>());
        corners.back()->Owner().SetPosition(place);
    }
    for (size_t i = 0; i < corners.size(); ++i)
        corners[i]->nextWaypoints = {corners[(i + 1) % corners.size()]};
    auto& thief = MakeCar("Thief").Owner();
    auto driver = thief.Find<CarAI>();
    driver->SetWaypoint(corners[0]);
    driver->AllowDriving();
    thief.Add<RamTarget>();
    thief.Add<RivalPace>();
    thief.SetActive(true);
    std::vector<float> paces;
    for (size_t i = 0; i <= corners.size(); ++i) {
        auto place = corners[i % corners.size()]->Owner().Position();
        thief.SetPosition(place);
        Player::Instance->Get()->Owner().SetPosition(place + Vector3{0, 0, -10});
        Pass(1);
        paces.push_back(driver->pace);
    }
    EXPECT_LT(paces.back(), 0.6f * *std::ranges::max_element(paces));
}

TEST_F(RaceTest, AnEscortedCarWaitsForWhoIsLeftBehindOnFoot) {
    auto& escorted = MakeCar("Escorted").Owner();
    escorted.Add<EscortPace>();
    escorted.SetActive(true);
    auto& car = Template<VehicleSync>("Own");
    car.Owner().SetActive(true);
    SeatPlayer(car);
    auto& player = Player::Instance->Get()->Owner();
    struct Case {
        bool drives;
        float ahead, pace;
    };
    for (auto [drives, ahead, pace] :
         {Case{true, -90, 1}, Case{false, -90, 0}, Case{false, -10, 1}, Case{false, 90, 1}}) {
        if (!drives) player.Find<PlayerInteraction>()->InstantExitVehicle();
        player.SetPosition({0, 0, ahead});
        Pass(1);
        EXPECT_EQ(escorted.Find<CarAI>()->pace, pace) << ahead;
    }
    player.SetPosition({0, 0, -90});
    Pass(1);
    escorted.Find<EscortPace>()->DriveOn();
    Pass(1);
    EXPECT_EQ(escorted.Find<CarAI>()->pace, 1);
}

TEST_F(RaceTest, ThePlayerIsToldHowManyAreAhead) {
    ASSERT_TRUE(GoOut());
    auto finish = World::Current().Create("Finish")->Add<AIWaypointSystem>();
    finish->Owner().SetPosition({0, 0, 1000});
    auto start = World::Current().Create("Start")->Add<AIWaypointSystem>();
    start->nextWaypoints = {finish};
    auto& caller = Template<RaceCaller>("Caller");
    std::vector<SceneObject*> cars;
    for (auto name : {"One", "Two"}) {
        cars.push_back(&MakeCar(name).Owner());
        cars.back()->Find<CarAI>()->SetWaypoint(start);
        caller.rivals.emplace_back(cars.back()->Add<RivalPace>());
        cars.back()->SetActive(true);
    }
    std::vector<std::string> said;
    auto listening = Remark::OnRemark.Add([&](const std::string& key) { said.push_back(key); });
    caller.Owner().SetActive(true);
    auto race = [&](float one, float two, float own, float seconds) {
        cars[0]->SetPosition({0, 0, one});
        cars[1]->SetPosition({0, 0, two});
        Player::Instance->Get()->Owner().SetPosition({0, 0, own});
        for (float passed = 0; passed < seconds; passed += 0.5f) Pass(0.5);
        return std::exchange(said, {});
    };
    using testing::ElementsAre, testing::IsEmpty;
    EXPECT_THAT(race(30, 40, 0, 20), IsEmpty()) << "they still wait";
    for (auto car : cars) car->Find<CarAI>()->AllowDriving();
    EXPECT_THAT(race(30, 40, 0, 5), IsEmpty()) << "everybody overtakes";
    EXPECT_THAT(race(130, 140, 100, 10), ElementsAre("race_ahead_2"));
    EXPECT_THAT(race(230, 240, 235, 10), ElementsAre("race_ahead_1"));
    for (float at = 0; at < 10; ++at) {
        race(300 + at, 250, 300.5f + at, 0.5f);
        EXPECT_THAT(race(301 + at, 250, 300.5f + at, 0.5f), IsEmpty()) << "side by side";
    }
    EXPECT_THAT(race(330, 340, 400, 10), ElementsAre("race_ahead_0"));
    cars[1]->Find<CarAI>()->StopDriving();  // his car is a wreck
    EXPECT_THAT(race(500, 600, 400, 10), ElementsAre("race_ahead_1"));
    EXPECT_THAT(race(900, 600, 700, 20), ElementsAre("race_end_behind"));
}

TEST_F(RaceTest, ThreeGoodBlowsByThePlayerStopACar) {
    auto& own = Template<VehicleSync>("Own").Owner();
    auto& target = Template<VehicleHealth>("Target");
    auto blows = target.Owner().Add<RamTarget>();
    blows->said = {"one", "two"};
    auto& aside = Template<CameraRig>("Aside");
    World::Current().Create("Cameras")->Add<CameraManager>()->missionCompletedCamera = &aside;
    Hit hit;
    hit.other = own.Add<Collider>();
    hit.speed = {0, 0, 5};
    blows->OnHit(hit);  // doesn't count: nobody sits in the car
    EXPECT_EQ(target.currentHealth, VehicleHealth::maxHealth);
    own.SetActive(true);
    SeatPlayer(*own.Find<VehicleSync>());
    for (auto left : {62, 29}) {
        Pass(2);
        for (int i = 0; i < 3; ++i) blows->OnHit(hit);  // keeps pushing
        EXPECT_EQ(target.currentHealth, left);
    }
    EXPECT_FALSE(target.isVehicleDestroyed);
    EXPECT_FALSE(aside.Owner().IsActive());
    Pass(2);
    blows->OnHit(hit);
    EXPECT_TRUE(target.isVehicleDestroyed);
    EXPECT_TRUE(aside.Owner().IsActive()) << "the wreck is seen from aside";
}

TEST_F(RaceTest, TheNextMissionClearsTheRoad) {
    auto& race = MakeRace(2);
    race.metaOBJ = World::Current().Create("Finish");
    Missions().genericMissions = {&race};
    MissionController::CurrentMission = Authored;
    for (size_t i = 0; i < Authored; ++i) Authoreds(i).missionDetails.SetCompleted(true);
    Missions().ActiveCurrentMissionAssets();
    auto played = dynamic_cast<MissionGenericRacing*>(Missions().currentGenericMission.Get());
    ASSERT_TRUE(played);
    played->StartRace();
    played->MissionCompleted();
    played->MissionFailed();
    EXPECT_EQ(MissionGenericRacing::ComplatedRacesCount, 1);
    Missions().genericMissions.clear();
    Missions().ActiveCurrentMissionAssets();
    EXPECT_FALSE(race.metaOBJ->IsActive());
}

TEST_F(RaceTest, ThePlayerKeepsARivalsCarThatHeHasTaken) {
    auto& race = MakeRace(2);
    WeakRef<CarController> taken = race.rivals[0], other = race.rivals[1];
    for (auto& car : {taken, other}) {
        car->Owner().SetActive(true);
        auto seats = car->Owner().Add<VehicleSync>();
        if (car.Get() == taken.Get()) SeatPlayer(*seats);
    }
    race.Owner().SetActive(true);
    race.StartRace();
    race.MissionCompleted();
    Pass(16);
    EXPECT_TRUE(taken->Owner().IsActive());
    EXPECT_FALSE(other->Owner().IsActive());
    race.Owner().Destroy();
    Pass(0.1);
    EXPECT_TRUE(taken);
    EXPECT_FALSE(other);
}

TEST_F(RaceTest, TheFirstCarOverTheLineDecides) {
    for (auto isPlayer : {true, false}) {
        auto& race = MakeRace(0);
        auto& line = Template<MissionRacingFinishLineTrigger>("Line");
        line.layerMask = 1;
        line.OnPlayerWinEvent.calls = {{&race.Owner(), &race, "MissionCompleted", {}}};
        line.OnPlayerLoseEvent.calls = {{&race.Owner(), &race, "MissionFailed", {}}};
        auto cross = [&](bool driven) {
            auto car = World::Current().CreateInactive("Car");
            auto seats = car->Add<VehicleSync>();
            if (driven) SeatPlayer(*seats);
            car->Add<MissionRacingVehicle>();
            line.OnEnter(*car->Add<Collider>());
        };
        MissionGenericRacing::ComplatedRacesCount = 0;
        cross(isPlayer);
        cross(!isPlayer);
        EXPECT_EQ(MissionGenericRacing::ComplatedRacesCount, isPlayer);
        EXPECT_TRUE(race.raceFinished);
    }
}

}  // namespace
}  // namespace Game
