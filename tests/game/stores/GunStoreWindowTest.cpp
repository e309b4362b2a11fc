#include "game/shell/stores/GunStoreWindow.h"
#include "game/shell/stores/UIWeaponItem.h"
#include "game/shell/values/ResourcesHUD.h"
#include "platform/pictures/Picture.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

class GunStoreWindowTest : public GameTest {
protected:
    using Weapon = GunStoreWindow::WeaponParameters;
    static Weapon Make(std::string name, int32_t price, bool isGun, bool diamonds = false) {
        Weapon weapon;
        weapon.name = std::move(name);
        weapon.price = price;
        weapon.useRedDiamonds = diamonds;
        weapon.isGun = isGun;
        weapon.isMelee = !isGun;
        weapon.icon = std::make_shared<Picture>(1, 1);
        return weapon;
    }
    GunStoreWindow& MakeStore(std::vector<Weapon> weapons) {
        auto object = World::Current().CreateInactive("Weapons");
        Rectangle::Of(*object);
        object->Add<ElementGroup>();
        auto store = object->Add<GunStoreWindow>();
        store->key = "Weapons";
        store->items = std::move(weapons);
        store->content = World::Current().Create("Content", object);
        store->uiItemTemplate = World::Current().CreateInactive("Item", object)->Add<UIWeaponItem>();
        object->SetActive(true);
        Core::UI->RegisterWindow(*store);
        return *store;
    }
};

TEST_F(GunStoreWindowTest, DiamondPricesAreExact) {
    EXPECT_EQ(Make("a", 125, true).GetPrice(), 100);
    EXPECT_EQ(Make("a", 175, true).GetPrice(), 200);
    EXPECT_EQ(Make("a", 7, true, true).GetPrice(), 7);
}

TEST_F(GunStoreWindowTest, ANewPlayerHasTheFirstWeapon) {
    auto& store = MakeStore({Make("fists", 0, false), Make("bat", 200, false)});
    EXPECT_TRUE(store.items[0].IsEquipped());
    EXPECT_TRUE(store.items[0].IsBought());
    EXPECT_EQ(GunStoreWindow::EquipedMeleeWeaponName.Get(), "fists");
    EXPECT_EQ(GunStoreWindow::EquipedGunName.Get(), "");
    EXPECT_EQ(GunStoreWindow::Instance->Get(), &store);
}

TEST_F(GunStoreWindowTest, OneOfEachKindIsEquipped) {
    auto& store = MakeStore({Make("pistol", 100, true), Make("rifle", 200, true), Make("fists", 0, false),
                             Make("bat", 50, false)});
    store.ShowTab(GunStoreWindow::GunTab);
    ASSERT_EQ(store.uiItems.size(), 2u);
    ResourcesHUD::MoneyAmount = 250;
    store.uiItems[1]->BuyButton();
    EXPECT_EQ(ResourcesHUD::MoneyAmount, 50);
    EXPECT_EQ(GunStoreWindow::EquipedGunName.Get(), "rifle");
    EXPECT_FALSE(store.items[0].IsEquipped());
    store.ShowTab(GunStoreWindow::MeleeTab);
    ASSERT_EQ(store.uiItems.size(), 2u);
    store.uiItems[1]->BuyButton();
    EXPECT_EQ(GunStoreWindow::EquipedMeleeWeaponName.Get(), "bat");
    EXPECT_TRUE(store.items[1].IsEquipped());
    // Pictures show the first equipped weapon of the list, of whatever kind.
    EXPECT_EQ((*GunStoreWindow::EquipedMeleeWeapon)->name, "rifle");
}

TEST_F(GunStoreWindowTest, AnEmptyStoreOpens) {
    auto& store = MakeStore({});
    store.Show();
    app.Advance(1s);
    EXPECT_TRUE(store.IsVisible());
}

}  // namespace
}  // namespace Game
