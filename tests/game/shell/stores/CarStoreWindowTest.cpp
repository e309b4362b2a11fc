#include "game/money/Balances.h"
#include "game/shell/stores/CarStoreWindow.h"
#include "game/shell/stores/StoreWindow.h"
#include "tests/game/shell/stores/StoresTest.h"

namespace Game {
namespace {

class CarStoreWindowTest : public StoresTest {
protected:
    CarStoreWindowTest() {
        CarStoreWindow::OnVehicleBoughtEvent.Add([this](auto& name) { bought.push_back(name); });
    }
    std::vector<std::string> bought;
};

TEST_F(CarStoreWindowTest, PricesRoundHalvesToEvenFifties) {
    for (auto [price, charged] : {std::pair{125, 100}, {175, 200}, {20, 0}, {30, 50}})
        EXPECT_EQ(MakeVehicle("a", price).GetPrice(), charged);
}

TEST_F(CarStoreWindowTest, TakesMoneyBitByBit) {
    auto truck = MakeVehicle("Truck", 1000), car = MakeVehicle("Car", 50);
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
    auto roller = MakeVehicle("Roller", 100);
    roller.isShown = false;
    auto& store = MakeStore(std::vector{MakeVehicle("Free", 0), roller, MakeVehicle("Taxi", 500)});
    EXPECT_TRUE(store.IsBought("Free(Clone)"));
    EXPECT_FALSE(store.IsBought("Taxi(Clone)"));
    EXPECT_FALSE(store.IsBought("Bus"));
    Open(store);
    ASSERT_EQ(store.uiItems.size(), 2u);
    Balances::MoneyAmount = 499;
    store.uiItems[1]->BuyButton();
    app.Advance(1s);
    EXPECT_TRUE(till.IsVisible());
    EXPECT_EQ(Balances::MoneyAmount, 499);
    Balances::MoneyAmount = 1200;
    Ref<SceneObject> inUse = World::Current().Create("In use");
    store.uiItems[1]->inUseLabel = inUse;
    store.uiItems[1]->BuyButton();
    store.uiItems[1]->BuyButton();
    EXPECT_FALSE(inUse->IsActive()) << "owned, but not in use";
    EXPECT_EQ(Balances::MoneyAmount, 700);
    EXPECT_TRUE(store.IsBought("Taxi"));
    EXPECT_EQ(bought, std::vector<std::string>{"Taxi"});
}

TEST_F(CarStoreWindowTest, ADotTellsOfWhatOneCanAfford) {
    auto& store = MakeStore(std::vector{MakeVehicle("Taxi", 500)});
    Ref<SceneObject> dot = World::Current().CreateInactive("Dot");
    store.attentionIcons = {nullptr, dot};
    Balances::MoneyAmount = 500;
    EXPECT_TRUE(dot->IsActiveSelf());
    Open(store);
    EXPECT_FALSE(dot->IsActiveSelf());
    app.Time().Advance(299s);
    Balances::MoneyAmount = 600;
    EXPECT_FALSE(dot->IsActiveSelf());
    app.Time().Advance(2s);
    Balances::MoneyAmount = 600;  // a write counts, changed or not
    EXPECT_TRUE(dot->IsActiveSelf());
    CarStoreWindow::Dot.ShowAttentionIcons = false;
    app.Time().start.ticks -= std::chrono::days(1);  // the player sets the clock back by a day
    Balances::MoneyAmount = 600;
    EXPECT_TRUE(dot->IsActiveSelf());
}

}  // namespace
}  // namespace Game
