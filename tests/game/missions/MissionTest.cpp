#include "game/missions/Mission.h"
#include "game/missions/MissionPart.h"
#include "game/missions/MissionPath.h"
#include "game/missions/MissionStage.h"
#include "game/missions/TriggerGame.h"
#include "game/missions/TriggerReset.h"
#include "game/money/Balances.h"
#include "game/world/bots/CombatZone.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/bots/TrafficController.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/physics/Collider.h"
#include "platform/scene/Layers.h"
#include "tests/game/missions/MissionsTest.h"

namespace Game {
namespace {

/// The first mission, with three steps.
class MissionTest : public MissionsTest {
protected:
    MissionTest() : mission(Authoreds(0)), target(*mission.Owner().FindBelow<MissionTarget>(true)) {
        for (int i = 0; i < 3; ++i) {
            auto part = World::Current().CreateInactive("Part", &mission.Owner())->Add<MissionPart>();
            part->activateGOsWhenMissionPartActivated = {World::Current().CreateInactive("Thing")};
            part->disableGOsWhenMissionPartCompleted = part->activateGOsWhenMissionPartActivated;
            mission.missionParts.emplace_back(part);
        }
    }
    /// Names the active steps and their active objects.
    std::string State() const {
        std::string state;
        for (auto& part : mission.missionParts) {
            state += part->Owner().IsActive() ? 'P' : '-';
            state += part->activateGOsWhenMissionPartActivated[0]->IsActive() ? 't' : '-';
        }
        return state;
    }
    Mission& mission;
    MissionTarget& target;
};

TEST_F(MissionTest, GoesFromStepToStepToItsTarget) {
    mission.MissionPartCompleted(0);
    EXPECT_EQ(State(), "------") << "not begun";
    mission.saveOnActivate = true;
    mission.saveNameObject = World::Current().Create("Start");
    target.saveNameObject = World::Current().Create("End");
    Missions().ActivateMission(0);
    EXPECT_EQ(MissionController::MissionSave.Get(), "Start");
    EXPECT_LT(MissionController::MissionStartTime.SecondsSince(), 1);
    EXPECT_EQ(State(), "Pt----");
    for (int32_t wrong : {-1, 3, 100}) mission.MissionPartCompleted(wrong);
    mission.MissionPartCompleted(0);
    EXPECT_EQ(State(), "--Pt--");
    mission.MissionPartCompleted(1);
    EXPECT_FALSE(mission.isCompleted);
    mission.MissionPartCompleted(2);
    EXPECT_EQ(State(), "------");
    EXPECT_EQ(MissionController::MissionSave.Get(), "End");
    EXPECT_TRUE(target.isCompleted);
    EXPECT_TRUE(AreResultsShown());
}

TEST_F(MissionTest, AZoneWithoutAReasonLeavesTheMissionItsOwn) {
    auto& zone = *World::Current().Create("Sea")->Add<TriggerReset>();
    zone.layerMask = Layers::All;
    auto& body = *Player::Instance->Get()->Owner().Add<Collider>();
    mission.missionDetails.failTextKey = "too_late";
    for (auto [reason, told] : {std::pair("", "too_late"), {"drowned", "drowned"}}) {
        zone.explanation = reason;
        zone.called = false;
        zone.OnEnter(body);
        EXPECT_EQ(mission.missionDetails.failTextKey, told);
    }
}

TEST_F(MissionTest, CanBePlayedOnceMoreInTheSameScene) {
    auto zone = World::Current().Create("Zone", &mission.missionParts[1]->Owner())->Add<TriggerGame>();
    target.disableOnComplete = true;
    target.stepsToComplete = 2;
    for (int i = 0; i < 2; ++i) {
        Missions().ActivateMission(0);
        EXPECT_FALSE(zone->called);
        zone->called = true;
        target.MissionCompleted();
        EXPECT_FALSE(target.isCompleted) << "the first of two reports";
        target.MissionCompleted();
        EXPECT_TRUE(target.isCompleted);
        EXPECT_FALSE(target.Owner().IsActive());
    }
    EXPECT_TRUE(mission.Owner().IsActive());
}

/// Otherwise, each time a mission is played would leave another car in the streets.
TEST_F(MissionTest, CarsLeftBehindGoInTheEnd) {
    auto stage = mission.Owner().Add<MissionStage>();
    stage->original = World::Current().CreateInactive("Original");
    World::Current().Create("Car", stage->original.Get())->Add<VehicleSync>();
    mission.onActivate.calls = {{&mission.Owner(), stage, "Prepare", {}}};
    World::Current().Create("Traffic")->Add<TrafficController>()->count = 0;
    for (int i = 0; i < 12; ++i) {
        Missions().ActivateMission(0);
        auto& car = mission.Owner().FindBelow<VehicleSync>()->Owner();
        car.SetParent(nullptr);  // as happens when somebody gets in
        car.SetPosition({1000, 0, 0});
        Missions().ActivateMission(1);
    }
    Pass(5);
    EXPECT_EQ(World::Current().FindAll<VehicleSync>().size(), 8);
}

/// A step can be complete as soon as it begins. If that is the last step, its hint still waits for the game's
/// window when the mission ends (`isLate`).
TEST_F(MissionTest, HintsEndWithTheMission) {
    auto& window = Window<GameplayWindow>();
    auto prompt = World::Current().Create("Prompt");
    window.tutorialGirlPromptContainer = prompt;
    auto stage = mission.Owner().Add<MissionStage>();
    for (auto isLate : {false, true}) {
        Missions().ActivateMission(0);
        ASSERT_TRUE(GoOut());
        stage->Say("hint");
        if (!isLate) Pass(1);
        EXPECT_EQ(prompt->IsActive(), !isLate);
        mission.MissionCompleted();
        ASSERT_TRUE(AreResultsShown());
        Claim();
        ASSERT_TRUE(GoOut());
        Pass(1);
        EXPECT_FALSE(prompt->IsActive()) << isLate;
        mission.missionDetails.SetCompleted(false);
    }
    MissionController::CurrentMission = Authored;
    Missions().ActiveCurrentMissionAssets();
    MissionStage::OnHint.Raise("hint", nullptr);
    EXPECT_TRUE(prompt->IsActive());
    Missions().currentGenericMission->MissionCompleted();
    ASSERT_TRUE(AreResultsShown());
    EXPECT_FALSE(prompt->IsActive()) << "endless mission";
}

/// A car of the last mission may be destroyed while the player drives it in the next one.
TEST_F(MissionTest, OnlyARunningMissionExplainsItsFailure) {
    auto stage = mission.Owner().Add<MissionStage>();
    Missions().ActivateMission(0);
    stage->ExplainFailure("car_lost");
    EXPECT_EQ(mission.missionDetails.failTextKey, "car_lost");
    Missions().MissionCompleted();
    stage->ExplainFailure("car_lost");
    Missions().ActivateMission(1);
    stage->ExplainFailure("car_lost");
    EXPECT_EQ(Authoreds(1).missionDetails.failTextKey, "");
}

/// Otherwise, a player who ends the program between the last step and the results is paid twice.
TEST_F(MissionTest, ThePrizeIsPaidWhenTheWinCounts) {
    auto stage = mission.Owner().Add<MissionStage>();
    int32_t money = Balances::MoneyAmount;
    Missions().ActivateMission(0);
    stage->Pay(100);
    EXPECT_EQ(Balances::MoneyAmount, money);
    Missions().ActivateMission(0);
    Missions().MissionCompleted();
    EXPECT_EQ(Balances::MoneyAmount, money) << "it began anew before it counted";
    Missions().ActivateMission(1);
    stage->Pay(100);
    for (int i = 0; i < 2; ++i) Missions().MissionCompleted();
    EXPECT_EQ(Balances::MoneyAmount, money + 100);
}

TEST_F(MissionTest, OnlyTheCurrentMissionEnds) {
    Missions().ActivateMission(1);
    mission.Owner().SetActive(true);
    mission.MissionCompleted();
    EXPECT_FALSE(target.isCompleted);
}

TEST_F(MissionTest, ThePlayerReachesTheTargetWhenTheGuardsHaveFallen) {
    Layers::SetName(6, "Player");
    auto guard = World::Current().CreateInactive("Guard");
    auto health = guard->Add<Health>();
    auto zone = World::Current().CreateInactive("Zone")->Add<CombatZone>();
    zone->guards.emplace_back(guard->Add<PlayerAI>());
    target.combatZone = zone;
    auto enter = [&](int layer) {
        auto body = World::Current().Create("Body")->Add<Collider>();
        body->Owner().SetLayer(layer);
        target.OnEnter(*body);
        return target.isCompleted;
    };
    EXPECT_FALSE(enter(6));
    health->isDeath = true;
    EXPECT_FALSE(enter(7));
    auto other = World::Current().Create("Other")->Add<PlayerAI>();
    other->enemyTarget = &Player::Instance->Get()->Owner();
    EXPECT_TRUE(enter(6));
    EXPECT_FALSE(other->IsAfterPlayer()) << "the fight goes on after the win";
}

TEST_F(MissionTest, ThePathOfTheHighestPriorityLeads) {
    auto path = [](int32_t priority, float x) {
        auto object = World::Current().CreateInactive("Path");
        object->SetPosition({x, 0, 0});
        auto made = object->Add<MissionPath>();
        made->priority = priority;
        object->SetActive(true);
        return made;
    };
    Player::Instance->Get()->Owner().SetPosition({10, 0, 0});
    auto high = path(2, 30);
    path(1, -20);
    Pass(0.04);
    EXPECT_EQ(MissionPath::missionPosition->x, 30);
    EXPECT_EQ(MissionPath::indicatorDirection->x, 1);
    high->Owner().SetActive(false);
    Pass(0.04);
    EXPECT_EQ(MissionPath::missionPosition->x, -20);
    EXPECT_EQ(MissionPath::indicatorDirection->x, -1);
}

}  // namespace
}  // namespace Game
