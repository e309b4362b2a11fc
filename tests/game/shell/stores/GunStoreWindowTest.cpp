#include "game/money/Balances.h"
#include "game/shell/stores/GunStoreWindow.h"
#include "tests/game/shell/stores/StoresTest.h"

namespace Game {
namespace {

using GunStoreWindowTest = StoresTest;

TEST_F(GunStoreWindowTest, DiamondPricesAreExact) {
    EXPECT_EQ(MakeWeapon("a", 125, true).GetPrice(), 100);
    EXPECT_EQ(MakeWeapon("a", 175, true).GetPrice(), 200);
    EXPECT_EQ(MakeWeapon("a", 7, true, true).GetPrice(), 7);
}

TEST_F(GunStoreWindowTest, ANewPlayerHasTheFirstWeapon) {
    auto& store = MakeStore(std::vector{MakeWeapon("fists", 0, false), MakeWeapon("bat", 200, false)});
    EXPECT_TRUE(store.items[0].IsEquipped());
    EXPECT_TRUE(store.items[0].IsBought());
    EXPECT_EQ(GunStoreWindow::EquipedMeleeWeaponName.Get(), "fists");
    EXPECT_EQ(GunStoreWindow::EquipedGunName.Get(), "");
    EXPECT_EQ(GunStoreWindow::Instance->Get(), &store);
    Ref<SceneObject> dot = World::Current().Create("Dot");
    store.attentionIcons = {dot};
    Balances::MoneyAmount = 199;
    EXPECT_FALSE(dot->IsActive()) << "nothing new that he can afford";
}

TEST_F(GunStoreWindowTest, OneOfEachKindIsEquipped) {
    auto& store = MakeStore(std::vector{MakeWeapon("pistol", 100, true), MakeWeapon("rifle", 200, true),
                                        MakeWeapon("fists", 0, false), MakeWeapon("bat", 50, false)});
    store.ShowTab(GunStoreWindow::GunTab);
    ASSERT_EQ(store.uiItems.size(), 2u);
    Balances::MoneyAmount = 250;
    store.uiItems[1]->BuyButton();
    EXPECT_EQ(Balances::MoneyAmount, 50);
    EXPECT_EQ(GunStoreWindow::EquipedGunName.Get(), "rifle");
    EXPECT_FALSE(store.items[0].IsEquipped());
    store.ShowTab(GunStoreWindow::MeleeTab);
    ASSERT_EQ(store.uiItems.size(), 2u);
    store.uiItems[1]->BuyButton();
    EXPECT_EQ(GunStoreWindow::EquipedMeleeWeaponName.Get(), "bat");
    EXPECT_TRUE(store.items[1].IsEquipped());
    // The picture shows the first equipped weapon of the list, of any kind.
    EXPECT_EQ((*GunStoreWindow::EquipedMeleeWeapon)->name, "rifle");
}

TEST_F(GunStoreWindowTest, AnEmptyStoreOpens) {
    auto& store = MakeStore(std::vector<Weapon>());
    store.Show();
    app.Advance(1s);
    EXPECT_TRUE(store.IsVisible());
}

}  // namespace
}  // namespace Game
