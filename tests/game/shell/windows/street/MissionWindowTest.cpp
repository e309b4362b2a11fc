#include "game/monetisation/ZQPluginsBinding.h"
#include "game/money/Balances.h"
#include "game/money/UpgradeController.h"
#include "game/shell/windows/MissionWindow.h"
#include "tests/game/missions/MissionsTest.h"

namespace Game {
namespace {

class MissionWindowTest : public MissionsTest {
protected:
    MissionWindowTest() : window(Window<MissionWindow>()) {
        auto upgrades = World::Current().Create("Upgrades")->Add<UpgradeController>();
        upgrades->upgradeCostCurve = Curve({{0, 100}});
        upgrades->upgrades.resize(3);
        MissionController::CurrentMission = 3;  // the mission after this one pays a diamond
        window.okButton = World::Current().Create("Ok");
        window.getRewardButton = World::Current().CreateInactive("Reward");
        window.winTextLabel = World::Current().Create("Text")->Add<TextBox>();
    }
    struct Purse {
        int32_t money = Balances::MoneyAmount, diamonds = Balances::RedDiamondsAmount;
        bool operator==(const Purse&) const = default;
    };
    MissionWindow& window;
};

TEST_F(MissionWindowTest, ASummaryPaysOnce) {
    for (auto isWin : {true, false}) {
        MissionController::CurrentMission = isWin ? 3 : 4;
        window.ShowMissionSummary(isWin);
        EXPECT_EQ(MissionController::CurrentMission, 4);
        Purse before;
        window.ButtonNormal();
        window.ButtonNormal();
        window.ButtonVideoAd();
        window.AddVideoReward();
        EXPECT_GT(window.GetMissionReward(1), 0);
        EXPECT_EQ(Purse().money, before.money + static_cast<int32_t>(window.GetMissionReward(1)));
        EXPECT_EQ(Purse().diamonds, before.diamonds + 1);
    }
}

TEST_F(MissionWindowTest, WhoHasJustWatchedAVideoIsAskedForNoRating) {
    window.ShowMissionSummary(true);
    window.AddVideoReward();
    Pass(0.1);
    EXPECT_TRUE(MissionController::afterCompletedMission) << "but after the next mission";
}

TEST_F(MissionWindowTest, AVideoPaysThePageThatAskedForIt) {
    Pass(0.1);                     // until advertisements are ready
    Balances::TicketsAmount += 2;  // each ticket replaces a video
    auto& results = Window<ResultsWindow>();
    results.ShowResultPage(true);
    results.ButtonVideoAd();
    EXPECT_EQ(Purse().diamonds, 3);
    window.ShowMissionSummary(false);
    window.ButtonVideoAd();
    EXPECT_EQ(Purse().diamonds, 6);
    EXPECT_EQ(Balances::TicketsAmount, 0);
}

TEST_F(MissionWindowTest, TheBackKeyLeavesADescriptionButNoUnpaidSummary) {
    ZQPluginsBinding::EndReview();  // during a review, the button would be shown at once
    auto isShown = [&] { return window.IsVisible(); };
    window.okButton->SetActive(false);  // as the window is after a summary
    window.ShowCurrentMission(nullptr);
    ASSERT_TRUE(WaitFor(isShown));
    window.ProcessBackRequest();
    Pass(1);
    EXPECT_TRUE(window.IsHidden());
    window.ShowMissionSummary(true);
    ASSERT_TRUE(WaitFor(isShown));
    window.ProcessBackRequest();
    Pass(0.5);
    EXPECT_TRUE(isShown()) << "the key for the reward comes later";
    ASSERT_TRUE(WaitFor([&] { return window.getRewardButton->IsActive(); }));
    Purse before;
    window.ProcessBackRequest();
    EXPECT_NE(Purse(), before);
}

}  // namespace
}  // namespace Game
