#include "game/shell/stores/ResourcesHUD.h"
#include "game/shell/stores/StoreWindow.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

using ResourcesHUDTest = GameTest;

TEST_F(ResourcesHUDTest, ItsWindowFollowsTheBalances) {
    Balances::MoneyAmount = 50;
    auto& hud = MakeWindow<ResourcesHUD>("Resources");
    hud.moneysLabel = World::Current().Create("Money")->Add<TextBox>();
    hud.Show();
    app.Advance(1s);
    EXPECT_EQ(hud.moneysLabel->Text(), "50") << "stored before the game began";
    Balances::MoneyAmount = 1234567;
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

}  // namespace
}  // namespace Game
