#include "game/money/Balances.h"
#include "game/money/UpgradeController.h"
#include "game/world/loot/DroppedMoney.h"
#include "game/world/loot/DroppedRubin.h"
#include "game/world/people/Player.h"
#include "platform/physics/Body.h"
#include "tests/game/GameTest.h"

namespace Game {

class DroppedMoneyTest : public GameTest {
protected:
    DroppedMoneyTest() {
        player = World::Current().Create("Player")->Add<Player>();
        Player::Instance = Ref(player);
    }
    static DroppedMoney& Drop(const Vector3& place) {
        auto object = World::Current().Create("Money");
        object->SetPosition(place);
        return *object->Add<DroppedMoney>();
    }
    /// Drives at `speed` for a second.
    void Drive(float speed) {
        for (int frame = 0; frame < 50; ++frame) {
            auto& owner = player->Owner();
            owner.SetPosition(owner.Position() + Vector3{0, 0, speed * 0.02f});
            app.Advance(20ms);
        }
    }

    Player* player;
};

TEST_F(DroppedMoneyTest, ReachesWhoeverDrivesAsWellAsWhoStands) {
    for (auto speed : {0.0f, 10.0f, 30.0f}) {
        player->Owner().SetPosition({});
        auto& money = Drop({1, 0, -2});
        Drive(speed);
        EXPECT_TRUE(money.collected) << speed;
    }
}

TEST_F(DroppedMoneyTest, GrowsWithThePlayersEarningsButDiamondsDoNot) {
    World::Current().Create("Upgrades")->Add<UpgradeController>();
    UpgradeController::earningsMultiplier = 3;
    int32_t money = Balances::MoneyAmount, diamonds = Balances::RedDiamondsAmount;
    Drop({1, 0, 1}).moneyAmount = 20;
    World::Current().Create("Diamonds")->Add<DroppedRubin>()->rubinAmount = 5;
    app.Advance(3s);
    EXPECT_EQ(Balances::MoneyAmount, money + 60);
    EXPECT_EQ(Balances::RedDiamondsAmount, diamonds + 5);
}

TEST_F(DroppedMoneyTest, LooksForThePlayerAtOnceWhenItIsHit) {
    auto& money = Drop({0, 0, 9});
    app.Advance(20ms);  // the money has just looked for the player and pauses now
    player->Owner().SetPosition({0, 0, 7});
    money.OnHit({});
    app.Advance(20ms);
    EXPECT_LT((money.Owner().Position() - player->Owner().Position()).Length(), 2);
}

}  // namespace Game
