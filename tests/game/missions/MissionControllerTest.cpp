#include "game/missions/EndOfMission.h"
#include "game/missions/MissionStage.h"
#include "game/missions/TriggerSave.h"
#include "game/world/people/Player.h"
#include "platform/physics/Collider.h"
#include "platform/scene/Layers.h"
#include "tests/game/missions/MissionsTest.h"

namespace Game {
namespace {

class MissionControllerTest : public MissionsTest {
protected:
    static std::vector<int32_t> Offered() {
        std::vector<int32_t> ids;
        for (auto details : Missions().GetAvailableMissions()) ids.push_back(details->id);
        return ids;
    }
    static void Win(int32_t id) {
        Missions().ActivateMission(id);
        EXPECT_TRUE(MissionController::IsMissionInitialized) << id;
        Missions().MissionCompleted();
    }
    static constexpr int32_t Bonus = MissionDetails::FirstBonusId;
};

using Ids = std::vector<int32_t>;

TEST_F(MissionControllerTest, ABonusMissionPassesOverOneThatCanBePlayedLater) {
    EXPECT_EQ(Offered(), (Ids{0, 1, 2, Bonus, 3, 4, 100, 101}));
    for (int32_t id : {0, 1, 2, Bonus}) Win(id);
    EXPECT_EQ(MissionController::CurrentMission, 4);
    EXPECT_EQ(MissionController::CurrentGenericMission, 0);
    EXPECT_EQ(Offered(), (Ids{3, 4, 100, 101}));
    Win(4);
    EXPECT_TRUE(Missions().AllNormalMissionsCompleted());
    Missions().ActiveCurrentMissionAssets();
    EXPECT_TRUE(Missions().currentGenericMission);
    EXPECT_EQ(Offered(), (Ids{3, 100, 101})) << "the one that was passed over comes first";
    Win(3);
    EXPECT_EQ(MissionController::CurrentMission, Authored) << "and leads to no completed one";
    EXPECT_EQ(Offered(), (Ids{100, 101}));
}

TEST_F(MissionControllerTest, WhoGoesPastABonusMissionIsOfferedItLater) {
    for (int32_t id = Authored; id < 9; ++id) {
        auto more = World::Current().CreateInactive("Mission")->Add<Mission>();
        more->missionDetails.id = id;
        Missions().missions.emplace_back(more);
    }
    for (int32_t id : {0, 1, 2, 3}) Win(id);
    EXPECT_EQ(Offered(), (Ids{4, 5, 6, Bonus, 7, 8, 100, 101}));
    for (int32_t id : {4, 5, 6, Bonus}) Win(id);
    EXPECT_EQ(Offered(), (Ids{7, 8, 100, 101}));
}

TEST_F(MissionControllerTest, EndlessMissionsTakeTurnsAndGetHarder) {
    MissionController::CurrentMission = Authored;
    for (size_t i = 0; i < Authored; ++i) Authoreds(i).missionDetails.SetCompleted(true);
    MissionController::CurrentGenericMission = 45;
    Missions().ActivateMission(3);  // any id will do
    auto played = Missions().currentGenericMission;
    EXPECT_EQ(played->missionDetails.id, 101);
    EXPECT_EQ(played->difficulty, 1.5f);
    EXPECT_EQ(MissionController::MissionSave.Get(), "Home");
    Missions().MissionCompleted();
    EXPECT_EQ(played->UsedVariants(), 1);
    EXPECT_EQ(Offered(), (Ids{100, 101}));
    for (auto id : {100, 101}) Win(id);
    EXPECT_EQ(MissionController::CurrentGenericMission, 48);
    Pass(0.02);
    EXPECT_FALSE(played) << "the copy of the one before goes";
    Missions().ActivateMission(0);
    EXPECT_EQ(Missions().currentGenericMission->missionDetails.id, 100);
    EXPECT_EQ(MissionController::MissionSave.Get(), "Corner") << "its second place";
}

TEST_F(MissionControllerTest, AnEndlessMissionEndsOnce) {
    ASSERT_TRUE(GoOut());
    MissionController::CurrentMission = Authored;
    Missions().ActiveCurrentMissionAssets();
    std::vector<bool> ends;
    ScopedConnection events = EndOfMission::OnEnded.Add([&](bool hasWon) { ends.push_back(hasWon); });
    for (int i = 0; i < 2; ++i) Missions().currentGenericMission->MissionCompleted();
    Missions().currentGenericMission->MissionFailed();
    ASSERT_TRUE(AreResultsShown());
    EXPECT_EQ(ends, std::vector{true});
}

TEST_F(MissionControllerTest, ABonusMissionCountsNoVariant) {
    Missions().ActivateMission(1);
    EXPECT_TRUE(Authoreds(1).missionDetails.IsActive());
    int32_t told = -1;
    ScopedConnection events = MissionController::OnMissionActivatedEvent.Add([&](int32_t id) { told = id; });
    Missions().ActivateMission(Bonus);
    EXPECT_EQ(told, 0);
    EXPECT_FALSE(Authoreds(1).Owner().IsActive());
    EXPECT_FALSE(Authoreds(1).missionDetails.IsActive());
    EXPECT_TRUE(Missions().GetCurrentMissionDetails()->isBonusMission);
    auto played = Missions().currentGenericMission;
    Missions().MissionCompleted();
    EXPECT_EQ(played->UsedVariants(), 0);
    EXPECT_EQ(MissionController::BonusMissionCounter, 1);
    EXPECT_FALSE(MissionController::IsBonusMissionActive);
}

/// If the places came back earlier, a player whose program ends before the results would begin the next
/// mission far from its car. A mission without a stage may have such places, too.
TEST_F(MissionControllerTest, PlacesToBeginFromComeBackOnceTheWinIsStored) {
    auto& places = *Missions().missionsTriggerSavesParent;
    Missions().ActivateMission(1);
    EXPECT_TRUE(places.IsActive());
    auto stage = Authoreds(0).Owner().Add<MissionStage>();
    Authoreds(0).onActivate.calls = {{&stage->Owner(), stage, "Prepare", {}}};
    Missions().ActivateMission(0);
    EXPECT_FALSE(places.IsActive());
    Authoreds(0).MissionCompleted();
    EXPECT_FALSE(places.IsActive());
    ASSERT_TRUE(AreResultsShown());
    EXPECT_TRUE(Authoreds(0).missionDetails.IsCompleted());
    EXPECT_TRUE(places.IsActive());
}

TEST_F(MissionControllerTest, AStoredMissionThatIsNoMoreStopsNothing) {
    MissionController::IsMissionInitialized = true;
    MissionController::IsBonusMissionActive = true;
    Missions().bonusMissions.clear();
    Missions().ActiveCurrentMissionAssets();
    EXPECT_TRUE(Authoreds(0).Owner().IsActive());
    Missions().genericMissions.clear();
    MissionController::CurrentMission = Authored;
    EXPECT_EQ(Missions().GetCurrentMissionDetails(), nullptr);
    Missions().ActiveCurrentMissionAssets();
    EXPECT_FALSE(MissionController::IsMissionInitialized);
    Pass(1);
    EXPECT_EQ(Errors(), "{}");
}

TEST_F(MissionControllerTest, ThePlayerBeginsAtTheSavePlace) {
    auto& player = Player::Instance->Get()->Owner();
    Missions().LoadMissionSave("Corner");
    EXPECT_EQ(player.Position().x, 7) << "a trigger wins over a point";
    EXPECT_NEAR(player.Rotation().ToEuler().y, 90, 0.01f);
    EXPECT_TRUE(World::Current().FindByName("Points")->FindChild("Corner")->IsActive());
    Missions().LoadMissionSave("Home");
    EXPECT_EQ(player.Position().x, 5);
    EXPECT_FALSE(World::Current().FindByName("Points")->FindChild("Corner")->IsActive());
    Missions().LoadMissionSave("Nowhere");
    EXPECT_EQ(player.Position().x, 5);
}

TEST_F(MissionControllerTest, AnEndlessMissionKeepsItsOwnSavePlace) {
    auto& place = *World::Current().Create("Gate")->Add<TriggerSave>();
    place.layerMask = Layers::All;
    auto& player = *Player::Instance->Get()->Owner().Add<Collider>();
    MissionController::CurrentMission = Authored;
    Missions().ActiveCurrentMissionAssets();
    place.OnEnter(player);
    EXPECT_EQ(MissionController::MissionSave.Get(), "Home");
    Missions().MissionCompleted();
    place.OnEnter(player);
    EXPECT_EQ(MissionController::MissionSave.Get(), "Gate");
}

}  // namespace
}  // namespace Game
