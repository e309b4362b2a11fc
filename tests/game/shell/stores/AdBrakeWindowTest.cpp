#include "game/monetisation/ZQPluginsBinding.h"
#include "game/money/Balances.h"
#include "game/money/UpgradeController.h"
#include "game/shell/stores/AdBrakeWindow.h"
#include "tests/game/shell/stores/StoresTest.h"

namespace Game {
namespace {

class AdBrakeWindowTest : public StoresTest {
protected:
    AdBrakeWindowTest() {
        World::Current().Create("Binding")->Add<ZQPluginsBinding>();
        auto upgrades = World::Current().Create("Upgrades")->Add<UpgradeController>();
        upgrades->upgradeCostCurve = {{{0, 150}}};
        for (auto name : {"health", "power", "earnings"}) upgrades->upgrades.push_back({name, 1, {}});
    }
    AdBrakeWindow& window = MakeWindow<AdBrakeWindow>("Ad break");
};

TEST_F(AdBrakeWindowTest, EndsByItselfOrWithAReward) {
    app.Advance(7s);
    EXPECT_EQ(AdBrakeWindow::AdBreakRewardBonus, 100) << "nobody has begun a break";
    window.TryShow();
    app.Advance(4900ms);
    EXPECT_TRUE(AdBrakeWindow::IsAdShowing);
    app.Advance(200ms);
    EXPECT_FALSE(AdBrakeWindow::IsAdShowing);
    EXPECT_EQ(AdBrakeWindow::AdBreakRewardBonus, 175);
    EXPECT_EQ(Balances::MoneyAmount, 0);
    app.Advance(2s);
    EXPECT_TRUE(window.IsHidden());

    Balances::TicketsAmount = 2;
    window.TryShow();
    app.Advance(1s);
    IAdvertisements::OnVideoWatchedAction.Raise(IAdvertisements::BonusType::video_button_reward);
    EXPECT_EQ(Balances::MoneyAmount, 0) << "a video for another reward";
    window.EarningsButton();
    window.EarningsButton();
    EXPECT_EQ(Balances::MoneyAmount, 625);
    EXPECT_EQ(Balances::TicketsAmount, 1);
    app.Advance(9s);
    EXPECT_EQ(AdBrakeWindow::AdBreakRewardBonus, 250);
}

}  // namespace
}  // namespace Game
