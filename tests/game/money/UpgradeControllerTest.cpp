#include "game/money/UpgradeController.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

Curve Flat(float value) { return {{{0, value}}}; }

class UpgradeControllerTest : public GameTest {
protected:
    UpgradeControllerTest() {
        upgrades.upgradeCostCurve = Flat(50);
        for (auto name : {"health", "power", "earnings", "turbo"})
            upgrades.upgrades.push_back({name, 1, {{{0, 1, 0, 1}, {200, 201, 1, 0}}}});
    }
    UpgradeController& upgrades = *World::Current().Create("Upgrades")->Add<UpgradeController>();
};

TEST_F(UpgradeControllerTest, CostsRoundHalvesToTheEvenMultiple) {
    struct Case {
        float curve, health, turbo;
    };
    for (auto [curve, health, turbo] :
         {Case{22.5f, 20, 20}, Case{27.5f, 30, 30}, Case{25, 25, 20}, Case{35, 35, 40}, Case{0, 0, 0}}) {
        upgrades.upgradeCostCurve = Flat(curve);
        EXPECT_EQ(upgrades.GetCost("health"), health) << curve;
        EXPECT_EQ(upgrades.GetCost("turbo"), turbo) << curve;
    }
}

TEST_F(UpgradeControllerTest, LevelsStayBetweenZeroAndTheLast) {
    std::vector<std::string> risen;
    UpgradeController::OnUpgradeIncreased.Add([&](auto& name) { risen.push_back(name); });
    auto& health = upgrades.upgrades[0];
    health.SetUpgradeLevel(std::numeric_limits<int32_t>::max());
    health.IncreaseUpgrade(1);
    EXPECT_EQ(health.UpgradeLevel(), 200);
    EXPECT_EQ(UpgradeController::healthValue, 201);
    health.SetUpgradeLevel(3);
    health.IncreaseUpgrade(-5);
    EXPECT_EQ(health.UpgradeLevel(), 0);
    EXPECT_EQ(risen, (std::vector<std::string>{"health", "health"}));
}

TEST_F(UpgradeControllerTest, AStartMakesTheStoredLevelsCount) {
    int healthUpdates = 0;
    UpgradeController::OnUpdateHealth.Add([&] { ++healthUpdates; });
    Storage::Current().SetInt("upgrade_power", 4);
    upgrades.upgrades.push_back({"loadout", 1, Flat(7)});
    app.Advance(20ms);
    EXPECT_EQ(UpgradeController::powerMultiplier, 5);
    EXPECT_EQ(UpgradeController::earningsMultiplier, 1);
    EXPECT_EQ(UpgradeController::loadoutValue, 7);
    EXPECT_EQ(healthUpdates, 1);
}

TEST_F(UpgradeControllerTest, RewardsFollowTheFirstThreeUpgrades) {
    upgrades.upgradeCostCurve = {{{0, 50, 0, 10}, {200, 2050, 10, 0}}};
    upgrades.upgrades[0].SetUpgradeLevel(3);  // the next level costs 80
    upgrades.upgrades[3].SetUpgradeLevel(9);  // turbo's price follows the average level of all upgrades: 3
    EXPECT_EQ(upgrades.GetAvgCost(), 60);
    EXPECT_FLOAT_EQ(upgrades.GetMissionReward(), 126);
    EXPECT_EQ(upgrades.GetAvgUpgradeLevel(true), 3);
    EXPECT_EQ(upgrades.GetAvgUpgradeLevel(false), 1);
    EXPECT_EQ(upgrades.GetCost("turbo"), 80);
    EXPECT_EQ(upgrades.GetCost("turbo", 0, 2), 180);
    EXPECT_EQ(upgrades.GetCost("turbo", 2, 0), 0);
}

}  // namespace
}  // namespace Game
