#include "game/shell/stores/CarStoreWindow.h"
#include "game/shell/stores/UIVehicleItem.h"
#include "game/shell/values/ResourcesHUD.h"
#include "game/shell/values/StoreWindow.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

class CarStoreWindowTest : public GameTest {
protected:
    using Vehicle = CarStoreWindow::VehicleParameter;
    static Vehicle Make(const std::string& name, int32_t price) {
        Vehicle vehicle;
        vehicle.name = vehicle.templateName = name;
        vehicle.price = price;
        return vehicle;
    }
    CarStoreWindowTest() {
        CarStoreWindow::OnVehicleBoughtEvent.Add([this](auto& name) { bought.push_back(name); });
    }
    CarStoreWindow& MakeStore(std::vector<Vehicle> vehicles) {
        auto object = World::Current().CreateInactive("Vehicles");
        Rectangle::Of(*object);
        object->Add<ElementGroup>();
        auto store = object->Add<CarStoreWindow>();
        store->key = "Vehicles";
        store->vehicles = std::move(vehicles);
        store->content = World::Current().Create("Content", object);
        store->uiItemTemplate = World::Current().CreateInactive("Item", object)->Add<UIVehicleItem>();
        object->SetActive(true);
        Core::UI->RegisterWindow(*store);
        return *store;
    }
    void Open(CarStoreWindow& store) {
        store.Show();
        app.Advance(1s);
        ASSERT_TRUE(store.IsVisible());
    }
    std::vector<std::string> bought;
};

TEST_F(CarStoreWindowTest, PricesRoundHalvesToEvenFifties) {
    for (auto [price, charged] : {std::pair{125, 100}, {175, 200}, {20, 0}, {30, 50}})
        EXPECT_EQ(Make("a", price).GetPrice(), charged);
}

TEST_F(CarStoreWindowTest, TakesMoneyBitByBit) {
    auto truck = Make("Truck", 1000), car = Make("Car", 50);
    truck.allowPartialPayment = true;
    EXPECT_FALSE(car.AddMoneyPartially(50));
    EXPECT_EQ(car.PartialPaymentAmount(), 0);
    EXPECT_FALSE(truck.AddMoneyPartially(300));
    EXPECT_EQ(truck.GetPrice(), 700);
    EXPECT_TRUE(truck.AddMoneyPartially(700));
    EXPECT_TRUE(truck.IsBought());
    EXPECT_EQ(truck.PartialPaymentAmount(), 0);
    EXPECT_EQ(bought, std::vector<std::string>{"Truck"});
}

TEST_F(CarStoreWindowTest, SellsOnceAndOpensTheStoreWhenThereIsTooLittle) {
    auto& till = MakeWindow<StoreWindow>("Store");
    auto& store = MakeStore({Make("Free", 0), Make("Taxi", 500)});
    EXPECT_TRUE(store.IsBought("Free(Clone)"));
    EXPECT_FALSE(store.IsBought("Taxi(Clone)"));
    EXPECT_FALSE(store.IsBought("Bus"));
    Open(store);
    ASSERT_EQ(store.uiItems.size(), 2u);
    ResourcesHUD::MoneyAmount = 499;
    store.uiItems[1]->BuyButton();
    app.Advance(1s);
    EXPECT_TRUE(till.IsVisible());
    EXPECT_EQ(ResourcesHUD::MoneyAmount, 499);
    ResourcesHUD::MoneyAmount = 1200;
    store.uiItems[1]->BuyButton();
    store.uiItems[1]->BuyButton();
    EXPECT_EQ(ResourcesHUD::MoneyAmount, 700);
    EXPECT_TRUE(store.IsBought("Taxi"));
    EXPECT_EQ(bought, std::vector<std::string>{"Taxi"});
}

TEST_F(CarStoreWindowTest, ADotTellsOfWhatOneCanAfford) {
    auto& store = MakeStore({Make("Taxi", 500)});
    Ref<SceneObject> dot = World::Current().CreateInactive("Dot");
    store.attentionIcons = {nullptr, dot};
    ResourcesHUD::MoneyAmount = 500;
    EXPECT_TRUE(dot->IsActiveSelf());
    Open(store);
    EXPECT_FALSE(dot->IsActiveSelf());
    app.Time().Advance(299s);
    ResourcesHUD::MoneyAmount = 600;
    EXPECT_FALSE(dot->IsActiveSelf());
    app.Time().Advance(2s);
    ResourcesHUD::MoneyAmount = 600;  // a write counts, changed or not
    EXPECT_TRUE(dot->IsActiveSelf());
}

}  // namespace
}  // namespace Game
