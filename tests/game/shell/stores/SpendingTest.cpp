#include <random>
#include <set>

#include "game/money/Balances.h"
#include "game/money/UpgradeController.h"
#include "game/shell/stores/AchievementsWindow.h"
#include "game/shell/stores/UIUpgradeButton.h"
#include "tests/game/shell/stores/StoresTest.h"

namespace Game {
namespace {

/// Random purchases and rewards, compared with a simple model of the player's money.
class SpendingTest : public StoresTest {
protected:
    SpendingTest() {
        cars.push_back(MakeVehicle("Truck", 4000));
        cars.back().allowPartialPayment = true;
        for (int i = 0; i < 6; ++i) {
            cars.push_back(MakeVehicle("Car" + std::to_string(i), 150 + 700 * i, i % 3 == 2));
            weapons.push_back(MakeWeapon("Gun" + std::to_string(i), 80 + 400 * i, i % 2, i % 3 == 1));
        }
        vehicleStore = &MakeStore(cars);
        gunStore = &MakeStore(weapons);
        gunStore->allWeapons = true;
        Open(*vehicleStore);
        gunStore->ShowTab(0);
        owned.insert(weapons[0].name);  // every player owns the first weapon

        upgrades = World::Current().Create("Upgrades")->Add<UpgradeController>();
        upgrades->upgradeCostCurve = {{{0, 50, 0, 13}, {200, 2650, 13, 0}}};
        for (auto name : {"health", "power", "earnings"}) upgrades->upgrades.push_back({name, 1, {}});
        upgradeButton = World::Current().Create("Button")->Add<UIUpgradeButton>();
        upgradeButton->upgradeName = "power";

        trophies = &MakeWindow<AchievementsWindow>("Trophies");
        trophies->achievements.resize(1);
        trophies->achievements[0].nameLocKey = "walker";
        trophies->achievements[0].targetValues = {10};
    }

    int64_t& Purse(bool diamonds) { return diamonds ? diamondsLeft : moneyLeft; }
    void Pay(const std::string& name, bool isInDiamonds, int32_t price) {
        if (owned.contains(name) || Purse(isInDiamonds) < price) return;
        Purse(isInDiamonds) -= price;
        owned.insert(name);
    }

    void BuyVehicle(size_t index) {
        auto& car = cars[index];
        auto price = car.allowPartialPayment ? std::max(4000 - paid, 0) : car.GetStartingPrice();
        Pay(car.name, car.useRedDiamonds, price);
        vehicleStore->uiItems[index]->BuyButton();
    }
    void BuyWeapon(size_t index) {
        Pay(weapons[index].name, weapons[index].useRedDiamonds, weapons[index].GetPrice());
        gunStore->uiItems[index]->BuyButton();
    }
    void PayForTruck(int32_t amount) {  // as a truck's pad does
        if (owned.contains("Truck") || !Balances::TrySpendMoney(amount)) return;
        moneyLeft -= amount;
        paid += amount;
        if (paid >= 4000) owned.insert("Truck"), paid = 0;
        EXPECT_EQ(cars[0].AddMoneyPartially(amount), owned.contains("Truck"));
    }
    void Upgrade() {
        auto cost = static_cast<int32_t>(std::nearbyint((50 + 13 * static_cast<float>(level)) / 5)) * 5;
        if (level < 200 && moneyLeft >= cost) moneyLeft -= cost, ++level;
        upgradeButton->OnButtonClicked();
    }
    void Walk(float way) {
        walked += way;
        isWaiting |= walked >= 10;
        trophies->IncreaseAchievement("walker", way);
        if (!isWaiting) return;
        diamondsLeft += std::min(++tier, 7);
        walked = 0;
        isWaiting = false;
        trophies->ClaimAchievement("walker");
    }

    std::vector<Vehicle> cars;
    std::vector<Weapon> weapons;
    Ref<CarStoreWindow> vehicleStore;
    Ref<GunStoreWindow> gunStore;
    Ref<UpgradeController> upgrades;
    Ref<UIUpgradeButton> upgradeButton;
    Ref<AchievementsWindow> trophies;

    int64_t moneyLeft = 0, diamondsLeft = 0;
    std::set<std::string> owned;
    int32_t paid = 0;
    int level = 0, tier = 0;
    float walked = 0;
    bool isWaiting = false;
};

TEST_F(SpendingTest, NoMoneyIsLostOrMadeWhateverOneDoes) {
    std::mt19937 random(7);
    auto below = [&](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
    for (int step = 0; step < 3000; ++step) {
        switch (below(7)) {
            case 0: {
                auto found = below(300);
                moneyLeft += found;
                Balances::AddMoney(found);
                break;
            }
            case 1:
                BuyVehicle(static_cast<size_t>(below(7)));
                break;
            case 2:
                BuyWeapon(static_cast<size_t>(below(6)));
                break;
            case 3:
                PayForTruck(1 + below(200));
                break;
            case 4:
                Upgrade();
                break;
            default:
                Walk(static_cast<float>(below(8)));
        }
        ASSERT_EQ(Balances::MoneyAmount, moneyLeft) << "in step " << step;
        ASSERT_EQ(Balances::RedDiamondsAmount, diamondsLeft) << "in step " << step;
        ASSERT_GE(moneyLeft, 0);
    }
    for (auto& car : cars) EXPECT_EQ(car.IsBought(), owned.contains(car.name)) << car.name;
    for (auto& weapon : weapons) EXPECT_EQ(weapon.IsBought(), owned.contains(weapon.name)) << weapon.name;
    EXPECT_EQ(upgrades->GetUpgradeLevel("power"), level);
    EXPECT_GT(level, 10);
    EXPECT_GT(owned.size(), 5u);
}

}  // namespace
}  // namespace Game
