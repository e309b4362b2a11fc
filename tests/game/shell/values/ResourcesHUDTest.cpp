#include <limits>

#include "game/shell/missions/GameManager.h"
#include "game/shell/values/ResourcesHUD.h"
#include "game/shell/values/StoreWindow.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

class ResourcesHUDTest : public GameTest {
protected:
    ResourcesHUDTest() {
        ResourcesHUD::OnResourcesChanged.Add([this] { ++changes; });
    }
    int changes = 0;
};

TEST_F(ResourcesHUDTest, SpendsOnlyWhatIsThere) {
    ResourcesHUD::MoneyAmount = 100;
    EXPECT_FALSE(ResourcesHUD::TrySpendMoney(101));
    EXPECT_EQ(ResourcesHUD::MoneyAmount, 100);
    EXPECT_TRUE(ResourcesHUD::TrySpendMoney(100));
    EXPECT_EQ(ResourcesHUD::MoneyAmount, 0);
    EXPECT_EQ(Storage::Current().GetInt("MoneyAmount", -1), 0);
    EXPECT_FALSE(ResourcesHUD::TrySpend({PriceType::None, 0}));
    ResourcesHUD::AddRedDiamonds(3);
    EXPECT_TRUE(ResourcesHUD::TrySpend({PriceType::RedDiamonds, 2}));
    EXPECT_EQ(ResourcesHUD::RedDiamondsAmount, 1);
}

TEST_F(ResourcesHUDTest, StopsAtTheLargestNumber) {
    constexpr auto Most = std::numeric_limits<int32_t>::max();
    ResourcesHUD::MoneyAmount = Most - 5;
    ResourcesHUD::AddMoney(10);
    EXPECT_EQ(ResourcesHUD::MoneyAmount, Most);
    ResourcesHUD::RedDiamondsAmount = Most;
    ResourcesHUD::AddRedDiamonds(1);
    EXPECT_EQ(ResourcesHUD::RedDiamondsAmount, Most);
}

TEST_F(ResourcesHUDTest, TellsOfRealChangesAndIsHeardNowAndThen) {
    ResourcesHUD::MoneyAmount = 5;  // in the first tenth of a second: silent
    EXPECT_EQ(ResourcesHUD::takeMoneyAudioInterval, 0.1f);
    EXPECT_EQ(changes, 1);
    app.Advance(200ms);
    ResourcesHUD::AddMoney(1);
    float quietUntil = ResourcesHUD::takeMoneyAudioInterval;
    EXPECT_GE(quietUntil, 0.3f);
    EXPECT_LE(quietUntil, 0.5f);
    app.Advance(50ms);
    ResourcesHUD::AddMoney(1);
    EXPECT_EQ(ResourcesHUD::takeMoneyAudioInterval, quietUntil);
    EXPECT_EQ(changes, 3);
    app.Advance(1s);
    ResourcesHUD::MoneyAmount = 7;
    EXPECT_EQ(ResourcesHUD::takeMoneyAudioInterval, quietUntil);
    EXPECT_EQ(changes, 3);
    ResourcesHUD::TrySpendMoney(1);
    EXPECT_GT(ResourcesHUD::takeMoneyAudioInterval, quietUntil);
    ResourcesHUD::TicketsAmount = 1;
    EXPECT_EQ(changes, 5);
}

TEST_F(ResourcesHUDTest, ItsWindowFollowsTheBalances) {
    auto& hud = MakeWindow<ResourcesHUD>("Resources");
    hud.moneysLabel = World::Current().Create("Money")->Add<TextBox>();
    ResourcesHUD::MoneyAmount = 1234567;
    EXPECT_EQ(hud.moneysLabel->Text(), "1234567");
}

TEST_F(ResourcesHUDTest, ABlockedStoreStaysClosed) {
    auto& hud = MakeWindow<ResourcesHUD>("Resources");
    auto& store = MakeWindow<StoreWindow>("Store");
    store.blockStoreWindow = true;
    StoreWindow::Open();
    app.Advance(1s);
    EXPECT_TRUE(store.IsHidden());
    store.blockStoreWindow = false;
    StoreWindow::Open();
    app.Advance(1s);
    EXPECT_TRUE(store.IsVisible());
    EXPECT_TRUE(hud.IsVisible());
    store.Hide();
    app.Advance(1s);
    EXPECT_TRUE(hud.IsHidden());
}

TEST_F(ResourcesHUDTest, IsOnTheDiskSoonAfterAChange) {
    TestFolder folder;
    Storage storage(folder / "storage");
    World::Current().Create("Game")->Add<GameManager>();
    ResourcesHUD::MoneyAmount = 250;
    app.Advance(3s);
    std::filesystem::copy_file(folder / "storage", folder / "copy");  // what a kill would leave behind
    EXPECT_EQ(Storage(folder / "copy").GetInt("MoneyAmount"), 250);
}

}  // namespace
}  // namespace Game
