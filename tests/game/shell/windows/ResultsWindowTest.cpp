#include <set>

#include "game/monetisation/ZQPluginsBinding.h"
#include "game/money/UpgradeController.h"
#include "game/world/sounds/CoreAudioWrapper.h"
#include "platform/canvas/TextBox.h"
#include "tests/game/shell/windows/MenusTest.h"

namespace Game {
namespace {

class ResultsWindowTest : public MenusTest {
protected:
    /// Opens the page of results. The first mission has a page of its own.
    void OpenPage(bool isWin, int32_t mission = 1) {
        MissionController::CurrentMission = mission;
        The<GameplayWindow>().Show();
        Pass(1s);
        results.ShowResultPage(isWin);
        Pass(3s);
        ASSERT_TRUE(results.IsVisible());
    }
    static std::string Shown(const std::string& path) { return At(path).Find<TextBox>()->Text(); }
    static int32_t Money() { return Balances::MoneyAmount; }

    ResultsWindow& results = The<ResultsWindow>();
    int32_t reward = int32_t(ResultsWindow::GetMissionReward(1));
};

TEST_F(ResultsWindowTest, ANewPlayerIsLedToTheLargerRewardWithoutAVideo) {
    OpenPage(true, 0);
    EXPECT_FALSE(IsSeen("Results/Page/Keys/Plain/Key"));
    EXPECT_TRUE(IsSeen("Results/Page/Keys/Video key/Hand"));
    Touch("Results/Page/Keys/Video key");
    auto paid = Money();
    EXPECT_GE(paid, 2 * reward);
    Touch("Results/Page/Keys/Video key");  // while the window is closing
    results.ButtonNormal();
    Pass(2s);
    EXPECT_EQ(Money(), paid);
    EXPECT_TRUE(The<MainMenuWindow>().IsVisible());
    EXPECT_EQ(MissionController::CurrentMission, 1);
}

/// The results come while the menu is closing, and the player touches buttons quickly.
TEST_F(ResultsWindowTest, NobodyIsLeftWithoutAWindow) {
    auto& menu = The<MainMenuWindow>();
    MissionController::CurrentMission = 1;
    Open(menu);
    Touch("Main menu/Menu keys/Settings");
    results.ShowResultPage(true);
    Pass(100ms);
    results.ButtonNormal();
    Pass(100ms);
    Touch("Main menu/Menu keys/Characters");
    Pass(2s);
    GoBack();
    EXPECT_TRUE(menu.IsVisible());
}

TEST_F(ResultsWindowTest, ARefusedVideoLeavesThePlainReward) {
    ZQPluginsBinding::videoPlayer = [](auto, const auto& ended) {
        ended(ZQPluginsBinding::VideoEnd::Failed);
    };
    OpenPage(true);
    Touch("Results/Page/Keys/Video key");
    Pass(1s);
    EXPECT_TRUE(The<QuestionWindow>().IsVisible());
    EXPECT_EQ(Money(), 0);
    Touch("Question/Dialog/Ok");
    Pass(1s);
    EXPECT_EQ(At("Results/Page/Keys/Plain/Key").Find<Image>()->OwnColor(), (Color{1, 1, 1, 1}));
    Touch("Results/Page/Keys/Plain/Key");
    Touch("Results/Page/Keys/Plain/Key");
    EXPECT_EQ(Money(), reward);
    Pass(1s);
    EXPECT_TRUE(results.IsHidden());
}

TEST_F(ResultsWindowTest, AVideoClosedEarlyPaysNothingAndSaysWhy) {
    using End = ZQPluginsBinding::VideoEnd;
    ZQPluginsBinding::videoPlayer = [](auto, const auto& ended) { ended(End::ClosedEarly); };
    OpenPage(true);
    Touch("Results/Page/Keys/Video key");
    Pass(1s);
    EXPECT_EQ(Money(), 0);
    EXPECT_NE(The<QuestionWindow>().description->Text().find("whole"), std::string::npos);
}

TEST_F(ResultsWindowTest, OnlyThePageThatAskedForAVideoIsPaidForIt) {
    std::function<void(ZQPluginsBinding::VideoEnd)> end;
    ZQPluginsBinding::videoPlayer = [&](auto, auto ended) { end = std::move(ended); };
    using Bonus = ZQPluginsBinding::BonusType;
    OpenPage(true);
    // A video that another window asked for.
    ZQPluginsBinding::OnVideoWatchedAction.Raise(Bonus::mission_completed_reward);
    EXPECT_EQ(Money(), 0);

    Touch("Results/Page/Keys/Video key");
    Pass(10s);  // game time stands still, so the waiting window stays
    EXPECT_TRUE(The<WaitingWindow>().IsVisible());
    results.ButtonNormal();
    EXPECT_EQ(Money(), 0);
    end(ZQPluginsBinding::VideoEnd::Watched);
    auto paid = Money();
    EXPECT_EQ(paid, ResultsWindow::GetMissionReward(results.missionRewardVideoMultiplier));
    results.ButtonNormal();
    results.ButtonVideoAd();
    Pass(2s);
    EXPECT_EQ(Money(), paid);
    EXPECT_TRUE(The<WaitingWindow>().IsHidden());
}

TEST_F(ResultsWindowTest, AfterAVideoThePlayerIsStillAskedForARating) {
    ZQPluginsBinding::EndReview();
    ZQPluginsBinding::videoPlayer = [](auto, const auto& ended) {
        ended(ZQPluginsBinding::VideoEnd::Watched);
    };
    OpenPage(true, 2);
    Touch("Results/Page/Keys/Video key");
    Pass(3s);
    EXPECT_TRUE(The<RateMeWindow>().IsVisible());
    Touch("Rate me/Dialog/Later");
    Pass(1s);

    OpenPage(true, 2);
    results.ShowResultPage(false);  // the player dies, so the scene begins anew before the question
    Touch("Results/Page/Keys/Video key");
    EXPECT_TRUE(RateMeWindow::ForceShowRateMeWindow) << "the question comes after the next mission";
}

TEST_F(ResultsWindowTest, TheFirstPageOfAMissionStays) {
    OpenPage(false);
    EXPECT_TRUE(IsSeen("Results/Page/Failed"));
    EXPECT_TRUE(At("Results/Page/Failed").Find<CoreAudioWrapper>()->currentCoreAudioSource);
    results.ShowResultPage(true);  // the mission's target was reached in spite of the defeat
    Pass(3s);
    EXPECT_TRUE(IsSeen("Results/Page/Failed"));
    EXPECT_FALSE(IsSeen("Results/Page/Headline"));
    Touch("Results/Page/Keys/Plain/Key");
    EXPECT_EQ(Money(), reward);
}

TEST_F(ResultsWindowTest, WhoDiesBetweenMissionsHasFailedNone) {
    for (auto isOnMission : {false, true}) {
        ASSERT_TRUE(app.Start("Workbench/Menus"));
        Pass(5s);
        Open(The<GameplayWindow>());
        MissionController::IsMissionInitialized = isOnMission;
        GameState::OnDeathEnded.Raise();
        Pass(1s);
        ASSERT_TRUE(The<ResultsWindow>().IsVisible());
        for (auto part : {"Failed", "Picture", "Summary", "Clock", "Time"})
            EXPECT_EQ(IsSeen(std::string("Results/Page/") + part), isOnMission) << part;
        EXPECT_EQ(IsSeen("Results/Page/Between missions"), !isOnMission);
    }
}

TEST_F(ResultsWindowTest, AFailureIsPaidOnce) {
    OpenPage(false);
    Touch("Results/Page/Keys/Plain/Key");
    results.ShowResultPage(false);  // the player is dead and in the water
    Pass(1s);
    EXPECT_TRUE(results.IsHidden());
    EXPECT_EQ(Money(), reward);
}

TEST_F(ResultsWindowTest, ACallDoesNotCoverThePage) {
    OpenPage(false);
    Open(The<PhoneHUD>());
    Open(The<GameplayWindow>());  // the player had answered the call before he died
    Touch("Results/Page/Keys/Plain/Key");
    EXPECT_EQ(Money(), reward);
}

TEST_F(ResultsWindowTest, NothingCoversWhatThePlayerOpensNext) {
    OpenPage(true);
    Touch("Results/Page/Keys/Plain/Key");
    Pass(500ms);
    Touch("Main menu/Menu keys/Settings");
    Pass(2s);
    EXPECT_TRUE(The<SettingsWindow>().IsVisible());
}

TEST_F(ResultsWindowTest, EveryFourthMissionEarnsDiamonds) {
    struct {
        int32_t mission, diamonds;
    } cases[] = {{0, 0}, {3, 0}, {4, 1}, {6, 0}, {8, 5}, {12, 9}};
    for (auto& [mission, diamonds] : cases) {
        MissionController::CurrentMission = mission;
        EXPECT_EQ(ResultsWindow::GetDiamondReward(), diamonds) << mission;
    }
    OpenPage(false, 8);
    EXPECT_EQ(Shown("Results/Page/Keys/Video key/Reward/Diamonds"), "15");
    Touch("Results/Page/Keys/Plain/Key");
    EXPECT_EQ(Balances::RedDiamondsAmount, 5);
}

TEST_F(ResultsWindowTest, KeysHoldDiamondsThatComeLater) {
    auto edges = [](SceneObject& object) {
        auto corners = Rectangle::Of(object).Corners();
        return std::pair{corners[0].x, corners[2].x};
    };
    for (int32_t mission : {1, 4}) {  // the second one pays them
        OpenPage(true, mission);
        for (auto list : At("Results").FindAllBelow<Stack>()) list->Arrange();
    }
    for (std::string path : {"Results/Page/Keys/Plain/Key", "Results/Page/Keys/Video key"}) {
        auto& key = At(path);
        for (auto shown : At(path + "/Reward").Children()) {
            if (!shown->IsActive()) continue;
            EXPECT_GT(edges(*shown).first, edges(key).first) << path << ' ' << shown->Name();
            EXPECT_LT(edges(*shown).second, edges(key).second) << path << ' ' << shown->Name();
        }
    }
}

TEST_F(ResultsWindowTest, RewardsAreTensWithHalvesToTheEvenOne) {
    auto& upgrades = *UpgradeController::Instance->Get();
    struct {
        float cost, reward;
    } cases[] = {{50, 100}, {100, 210}, {200, 420}};  // 2.1 times the cost, rounded
    for (auto& [cost, expected] : cases) {
        upgrades.upgradeCostCurve = {{{0, cost}}};
        for (auto& upgrade : upgrades.upgrades) upgrade.costMultiplier = 1;
        EXPECT_EQ(ResultsWindow::GetMissionReward(1), expected);
    }
}

TEST_F(ResultsWindowTest, TheKeyOffersWhatTheNeedleStandsOn) {
    OpenPage(true);
    std::set<float> seen;
    for (int frame = 0; frame < 100; ++frame) {
        Pass(20ms);
        auto angle = std::abs(At("Results/Page/Gauge/Needle").LocalEuler().z);
        if (angle > 180) angle = 360 - angle;
        auto times = angle < 18 ? 5.0f : angle < 54 ? 3.0f : 2.0f;
        seen.insert(times);
        ASSERT_EQ(Shown("Results/Page/Keys/Video key/Reward/Amount"),
                  std::to_string(int32_t(ResultsWindow::GetMissionReward(times))))
            << angle;
    }
    EXPECT_EQ(seen.size(), 3u);
}

TEST_F(ResultsWindowTest, TellsHowLongItTook) {
    auto now = Clock::Current().UtcNow();
    struct {
        std::chrono::seconds since;
        const char* shown;
    } cases[] = {{161s, "00:02:4"}, {26h + 3min + 4s, "02:03:0"}, {-1h, "00:00:00"}};
    for (auto& [since, shown] : cases) {
        MissionController::MissionStartTime = DateTime{Clock::Current().UtcNow().ticks - since};
        results.ShowResultPage(false);
        Pass(1s);
        EXPECT_THAT(Shown("Results/Page/Time"), testing::StartsWith(shown));
    }
    StoredText("MissionStartTime") = "yesterday";
    results.ShowResultPage(false);
    EXPECT_EQ(Shown("Results/Page/Time"), "00:00:00");
    EXPECT_LT(now.ticks, Clock::Current().UtcNow().ticks);
}

}  // namespace
}  // namespace Game
