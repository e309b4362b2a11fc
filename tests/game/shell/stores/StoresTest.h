#pragma once

#include "game/shell/stores/CarStoreWindow.h"
#include "game/shell/stores/GunStoreWindow.h"
#include "game/shell/stores/UIVehicleItem.h"
#include "game/shell/stores/UIWeaponItem.h"
#include "tests/game/GameTest.h"

namespace Game {

/// The stores' windows without graphics. Each test adds the goods that it needs.
class StoresTest : public GameTest {
protected:
    using Vehicle = CarStoreWindow::VehicleParameter;
    using Weapon = GunStoreWindow::WeaponParameters;

    static Vehicle MakeVehicle(const std::string& name, int32_t price, bool diamonds = false) {
        Vehicle vehicle;
        vehicle.name = vehicle.templateName = name;
        vehicle.price = price;
        vehicle.useRedDiamonds = diamonds;
        return vehicle;
    }
    static Weapon MakeWeapon(const std::string& name, int32_t price, bool isGun, bool diamonds = false) {
        Weapon weapon;
        weapon.name = name;
        weapon.price = price;
        weapon.useRedDiamonds = diamonds;
        weapon.isGun = isGun;
        weapon.isMelee = !isGun;
        return weapon;
    }

    CarStoreWindow& MakeStore(std::vector<Vehicle> vehicles) {
        return MakeStore<CarStoreWindow, UIVehicleItem>("Vehicles", &CarStoreWindow::vehicles,
                                                        std::move(vehicles));
    }
    GunStoreWindow& MakeStore(std::vector<Weapon> weapons) {
        return MakeStore<GunStoreWindow, UIWeaponItem>("Weapons", &GunStoreWindow::items, std::move(weapons));
    }
    void Open(Veltrane::UI::Window& window) {
        window.Show();
        app.Advance(1s);
        ASSERT_TRUE(window.IsVisible());
    }

private:
    template <class Store, class Item, class Goods>
    Store& MakeStore(const std::string& key, Goods Store::* place, Goods goods) {
        auto object = World::Current().CreateInactive(key);
        Rectangle::Of(*object);
        object->Add<ElementGroup>();
        auto store = object->Add<Store>();
        store->key = key;
        store->*place = std::move(goods);
        store->content = World::Current().Create("Content", object);
        store->uiItemTemplate = World::Current().CreateInactive("Item", object)->Add<Item>();
        object->SetActive(true);
        Core::UI->RegisterWindow(*store);
        return *store;
    }
};

}  // namespace Game
