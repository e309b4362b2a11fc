#include <algorithm>
#include <gmock/gmock.h>

#include "game/base/Remark.h"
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

TEST_F(RaceTest, RivalsLeadAtFirstAndFollowAtLast) {
    ASSERT_TRUE(GoOut());
    Ref<AIWaypointSystem> next;
    for (auto metres : {1000.0f, 500.0f, 250.0f, 0.0f}) {
        auto corner = World::Current().Create("Corner")->Add<AIWaypointSystem>();
        corner->Owner().SetPosition({0, 0, metres});
        if (next) corner->nextWaypoints = {next};
        next = corner;
    }
    // The end of a round course is at its start.
    auto end = World::Current().Create("End")->Add<AIWaypointSystem>();
    auto last = World::Current().Create("Last")->Add<AIWaypointSystem>();
    last->Owner().SetPosition({0, 0, -20});
    last->nextWaypoints = {end};
    auto& rival = MakeCar("Rival").Owner();
    auto driver = rival.Find<CarAI>();
    driver->SetWaypoint(last);
    driver->AllowDriving();
    rival.Add<RivalPace>();
    rival.SetActive(true);
    PlayerInteraction::ChangeStatePlayerInOutVehicle(true);
    driver->desiredSpeed = 72;  // km/h
    auto& player = Player::Instance->Get()->Owner();
    // Both drive at `speed` (in km/h) until the rival is at `own` and the player at `players`. Returns how
    // fast the rival then wants to drive, compared to the player.
    auto pace = [&](float own, float players, float speed = 36) {
        constexpr float Step = 0.1f;
        for (float seconds = 20; seconds >= 0; seconds -= Step) {
            rival.SetPosition({0, 0, own - seconds * speed / 3.6f});
            player.SetPosition({0, 0, players - seconds * speed / 3.6f});
            Pass(Step);
        }
        return driver->pace * driver->desiredSpeed / speed;
    };
    EXPECT_EQ(driver->pace, 1);
    driver->SetWaypoint(next);
    EXPECT_NEAR(pace(250, 245), 1, 0.1f) << "leads at first";
    EXPECT_NEAR(pace(500, 520), 1, 0.1f);
    EXPECT_NEAR(pace(520, 600), 2, 0.1f) << "catches up";
    EXPECT_NEAR(pace(780, 680), 0.6f, 0.1f) << "doesn't crawl where the player sees him";
    EXPECT_LT(pace(880, 690), 0.3f) << "waits out of sight";
    EXPECT_NEAR(pace(900, 960), 1, 0.1f) << "is behind at the finish";

    // The player has crashed, or he is in a menu.
    auto before = driver->pace;
    Pass(5);
    EXPECT_GT(driver->pace, 0.7f * before);
    before = driver->pace;
    GameState::IsPlayerAway = true;
    Pass(60);
    GameState::IsPlayerAway = false;
    Pass(1);
    EXPECT_NEAR(driver->pace, before, 0.1f);

    for (auto players : {966.0f, 972.0f}) pace(980, players, 12);
    EXPECT_LT(pace(990, 978, 12), 0.9f) << "waits for slow drivers, too";

    // A player who has left his car, or is stuck, must lose instead of waiting for ever.
    PlayerInteraction::ChangeStatePlayerInOutVehicle(false);
    Pass(1);
    EXPECT_EQ(driver->pace, 1);
    PlayerInteraction::ChangeStatePlayerInOutVehicle(true);
    Pass(1);
    EXPECT_LT(driver->pace, 0.2f);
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
