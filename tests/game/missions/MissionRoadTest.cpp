#include "game/money/Balances.h"
#include "game/money/UpgradeController.h"
#include "game/shell/windows/MessageWindows.h"
#include "platform/core/Clock.h"
#include "platform/storage/StorageFile.h"
#include "tests/game/missions/MissionsTest.h"

namespace Game {
namespace {

using MissionRoadTest = MissionsTest;

TEST_F(MissionRoadTest, LeadsFromCallToCall) {
    EXPECT_TRUE(WaitFor([] { return Window<MainMenuWindow>().IsVisible(); }));
    Pass(10);
    EXPECT_TRUE(Window<PhoneHUD>().IsHidden()) << "it rings in the menu";
    for (int mission : {0, 1, 2}) {
        ASSERT_TRUE(GoOut());
        ASSERT_TRUE(AnswerAndGo()) << mission;
        EXPECT_EQ(MissionController::CurrentMission, mission);
        EXPECT_TRUE(MissionController::IsMissionInitialized);
        EXPECT_TRUE(Authoreds(static_cast<size_t>(mission)).Owner().IsActive());
        int32_t money = Balances::MoneyAmount;
        ASSERT_TRUE(Reach());
        EXPECT_FALSE(MissionController::IsMissionInitialized);
        Claim();
        EXPECT_GE(Balances::MoneyAmount, money);
        ASSERT_TRUE(WaitFor([] { return Window<MainMenuWindow>().IsVisible(); }));
    }
    EXPECT_EQ(MissionController::CurrentMission, 3);
    EXPECT_EQ(MissionController::MissionsCompletedAmount, 3);
}

TEST_F(MissionRoadTest, AFailedMissionBeginsAnewInAFreshScene) {
    GoOut();
    ASSERT_TRUE(AnswerAndGo());
    WeakRef<GameManager> manager = GameManager::Ins;
    Window<ResultsWindow>().ShowResultPage(false);
    ASSERT_TRUE(AreResultsShown());
    Pass(5);
    EXPECT_TRUE(manager) << "the page is still there to be claimed";
    Claim();
    ASSERT_TRUE(WaitFor([&] { return !manager; }));
    ASSERT_TRUE(WaitFor([] { return GameManager::Ins->Get() && Authoreds(0).Owner().IsActive(); }));
    EXPECT_EQ(MissionController::PlayerMissionsAttempts, 2);
    EXPECT_FALSE(GameManager::IsGamePaused);
    GoOut();
    Pass(15);
    EXPECT_TRUE(Window<PhoneHUD>().IsHidden()) << "it rings during a mission";
}

TEST_F(MissionRoadTest, GoesOnWhereTheProgramWasKilled) {
    enum class At { Menu, Call, Mission, Won, Failed, Claimed };
    struct Case {
        At at;
        bool isRunning;
        int mission;
    };
    for (auto [at, isRunning, mission] :
         {Case{At::Menu, false, 0}, Case{At::Call, false, 0}, Case{At::Mission, true, 0},
          Case{At::Failed, true, 0}, Case{At::Won, false, 1}, Case{At::Claimed, false, 2}}) {
        if (at != At::Menu) GoOut();
        if (at == At::Call) {
            EXPECT_TRUE(IsCalled());
        } else if (at != At::Menu && !MissionController::IsMissionInitialized) {
            EXPECT_TRUE(AnswerAndGo());
        }
        if (at == At::Failed) Window<ResultsWindow>().ShowResultPage(false);
        if (at == At::Won || at == At::Claimed) {
            EXPECT_TRUE(Reach());
        }
        if (at == At::Claimed) Claim();
        Pass(2.1);  // until the store is written to the disk
        Kill();
        Start();
        Pass(0.2);
        SCOPED_TRACE(static_cast<int>(at));
        EXPECT_EQ(MissionController::IsMissionInitialized, isRunning);
        EXPECT_EQ(MissionController::CurrentMission, mission);
        EXPECT_EQ(Authoreds(static_cast<size_t>(mission)).Owner().IsActive(), isRunning);
    }
    GoOut();
    EXPECT_TRUE(IsCalled());
}

TEST_F(MissionRoadTest, AMissionFromTheListMakesTheCallNeedless) {
    GoOut();
    ASSERT_TRUE(IsCalled());
    Missions().ActivateMission(0);
    EXPECT_TRUE(WaitFor([] { return Window<PhoneHUD>().IsHidden(); }));
    Reach();
    Claim();
    WaitFor([] { return Window<MainMenuWindow>().IsVisible(); });
    Missions().ActivateMission(1);
    GoOut();
    Pass(20);
    EXPECT_TRUE(Window<PhoneHUD>().IsHidden());
    EXPECT_TRUE(MissionController::IsMissionInitialized);
}

TEST_F(MissionRoadTest, SomeMissionsBeginWithTheirDescription) {
    Authoreds(1).missionDetails.skipPhone = true;
    GoOut();
    ASSERT_TRUE(AnswerAndGo());
    Reach();
    Claim();
    WaitFor([] { return Window<MainMenuWindow>().IsVisible(); });
    Pass(5);
    EXPECT_FALSE(MissionController::IsMissionInitialized);
    GoOut();
    ASSERT_TRUE(WaitFor([] { return Window<MissionWindow>().IsVisible(); }));
    EXPECT_TRUE(Authoreds(1).Owner().IsActive());
    EXPECT_TRUE(Window<PhoneHUD>().IsHidden());
}

/// Starts when the reward is claimed. Also covers players who leave the menu at once.
TEST_F(MissionRoadTest, TheNextMissionComesInItsOwnTime) {
    struct Case {
        bool skipPhone;
        float phoneDelay, seconds;
    };
    int mission = 0;
    for (auto [skipPhone, phoneDelay, seconds] :
         {Case{false, -1, 6}, Case{false, 5, 9}, Case{true, -1, 2.5f}, Case{true, 5, 5.5f}}) {
        SCOPED_TRACE(seconds);
        Missions().ActivateMission(mission++);
        auto& next = Authoreds(static_cast<size_t>(mission)).missionDetails;
        next.skipPhone = skipPhone;
        next.phoneDelay = phoneDelay;
        GoOut();
        ASSERT_TRUE(Reach());
        Claim();
        auto claimed = Clock::Current().Time();
        GoOut();
        auto isOffered = [&] {
            return skipPhone ? !Window<MissionWindow>().IsHidden() : !Window<PhoneHUD>().IsHidden();
        };
        EXPECT_TRUE(WaitFor(isOffered));
        EXPECT_NEAR(Clock::Current().Time() - claimed, seconds, 0.2);
    }
}

TEST_F(MissionRoadTest, TheGameEndsThePauseWhicheverWayItIsReached) {
    GoOut();
    WaitFor([] { return Window<LoadingWindow>().IsHidden(); });
    GameManager::Ins->Get()->PauseGameButton();
    EXPECT_EQ(Clock::Current().Scale(), 0);
    EXPECT_TRUE(GameManager::IsGamePaused);
    WaitFor([] { return Window<MainMenuWindow>().IsVisible(); });
    Window<MissionsWindow>().ActivateMission(0);
    ASSERT_TRUE(WaitFor([] { return Window<GameplayWindow>().IsVisible(); }));
    EXPECT_EQ(Clock::Current().Scale(), 1);
    EXPECT_FALSE(GameManager::IsGamePaused);

    GameManager::Ins->Get()->PauseGameButton();  // between the last step and the results
    Window<ResultsWindow>().ShowResultPage(true);
    ASSERT_TRUE(AreResultsShown());
    EXPECT_EQ(Clock::Current().Scale(), 1) << "the plain reward would never be offered";
    EXPECT_TRUE(GameManager::IsGamePaused);
}

/// If the program is killed on any of the results' pages, the player has his money at the next start,
/// and has it only once.
TEST_F(MissionRoadTest, AWonRewardOutlivesAKilledProgram) {
    constexpr int32_t Money = 420, Diamonds = 1;
    auto expectOwned = [&](const std::string& when) {
        auto stored = StorageFile(folder / "storage").Read().entries;
        auto sum = [&](auto... keys) {
            auto amount = [&](const char* key) {
                auto entry = stored.find(std::string(key));
                return entry == stored.end() ? 0 : std::get<int32_t>(entry->second);
            };
            return (amount(keys) + ...);
        };
        EXPECT_EQ(sum("MoneyAmount", "UnclaimedMoney"), Money) << when;
        EXPECT_EQ(sum("RedDiamondsAmount", "UnclaimedDiamonds"), Diamonds) << when;
    };
    auto expectOwnedFor = [&](double seconds, const std::string& when) {
        for (double passed = 0; passed < seconds && !HasFailure(); passed += 0.02) {
            Pass(0.02);
            expectOwned(when);
        }
    };
    for (auto isClaimed : {false, true}) {
        Balances::MoneyAmount = 0;
        Balances::RedDiamondsAmount = 0;
        StoredInt("mission_3") = 0;
        auto upgrades = World::Current().Create("Upgrades")->Add<UpgradeController>();
        upgrades->upgradeCostCurve = Curve({{0, 200}});
        upgrades->upgrades.resize(3);
        Missions().ActivateMission(3);
        ASSERT_TRUE(Reach());
        Pass(2.1);
        expectOwned("on the page");
        if (isClaimed) Claim();
        expectOwnedFor(isClaimed ? 3 : 1, "afterwards");
        for (auto start : {"at the next start", "at the one after that"}) {
            Kill();
            Start();
            expectOwnedFor(3, start);
            EXPECT_EQ(Balances::MoneyAmount, Money) << start;
            EXPECT_EQ(Balances::RedDiamondsAmount, Diamonds) << start;
        }
    }
}

TEST_F(MissionRoadTest, AWinHoldsThoughThePlayerDiesAfterIt) {
    GoOut();
    ASSERT_TRUE(AnswerAndGo());
    World::Current().FindAny<MissionTarget>()->MissionCompleted();
    Window<ResultsWindow>().ShowResultPage(false);  // within the second before the results are shown
    Pass(3);
    EXPECT_TRUE(Window<ResultsWindow>().IsVisible() && Window<ResultsWindow>().isWin);
    Window<ResultsWindow>().ShowResultPage(false);  // while the results are shown
    EXPECT_TRUE(Window<ResultsWindow>().isWin);
    Claim();
    WeakRef<GameManager> manager = GameManager::Ins;
    ASSERT_TRUE(WaitFor([&] { return !manager; }));
    Pass(1);
    GoOut();
    EXPECT_TRUE(IsCalled());
    EXPECT_EQ(MissionController::CurrentMission, 1);
    EXPECT_EQ(Errors(), "{}");
}

TEST_F(MissionRoadTest, ALostMissionCantBeWonAnyMore) {
    GoOut();
    GameState::OnPlayerDied.Raise();  // no mission runs yet, so this isn't a defeat
    ASSERT_TRUE(AnswerAndGo());
    Window<ResultsWindow>().ShowResultPage(false);
    World::Current().FindAny<MissionTarget>()->MissionCompleted();
    Pass(3);
    EXPECT_TRUE(Window<ResultsWindow>().IsVisible() && !Window<ResultsWindow>().isWin);
    EXPECT_EQ(MissionController::defeats, 1);
    WeakRef<GameManager> manager = GameManager::Ins;
    Claim();
    ASSERT_TRUE(WaitFor([&] { return !manager; }));
    Pass(1);
    EXPECT_EQ(MissionController::CurrentMission, 0);
    EXPECT_TRUE(MissionController::IsMissionInitialized);
}

TEST_F(MissionRoadTest, WhatWasDelayedEndsWithItsScene) {
    Missions().ActivateMission(0);
    World::Current().FindAny<MissionTarget>()->MissionCompleted();
    GameManager::Ins->Get()->ReloadLevelDelay(1);
    GameManager::Ins->Get()->ReloadLevel();
    Pass(0.2);
    WeakRef<GameManager> manager = GameManager::Ins;
    Pass(3);
    EXPECT_TRUE(manager);
    EXPECT_TRUE(Window<ResultsWindow>().IsHidden());
    EXPECT_EQ(MissionController::CurrentMission, 0);
}

}  // namespace
}  // namespace Game
