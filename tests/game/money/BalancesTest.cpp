#include <limits>

#include "game/money/Balances.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

class BalancesTest : public GameTest {
protected:
    BalancesTest() {
        Balances::OnResourcesChanged.Add([this] { ++changes; });
    }
    int changes = 0;
};

TEST_F(BalancesTest, SpendsOnlyWhatIsThere) {
    Balances::MoneyAmount = 100;
    EXPECT_FALSE(Balances::TrySpendMoney(101));
    EXPECT_EQ(Balances::MoneyAmount, 100);
    EXPECT_TRUE(Balances::TrySpendMoney(100));
    EXPECT_EQ(Balances::MoneyAmount, 0);
    EXPECT_EQ(Storage::Current().GetInt("MoneyAmount", -1), 0);
    EXPECT_FALSE(Balances::TrySpend({PriceType::None, 0}));
    Balances::AddRedDiamonds(3);
    EXPECT_TRUE(Balances::TrySpend({PriceType::RedDiamonds, 2}));
    EXPECT_EQ(Balances::RedDiamondsAmount, 1);
}

TEST_F(BalancesTest, StopsAtTheLargestNumber) {
    constexpr auto Most = std::numeric_limits<int32_t>::max();
    Balances::MoneyAmount = Most - 5;
    Balances::AddMoney(10);
    EXPECT_EQ(Balances::MoneyAmount, Most);
    Balances::RedDiamondsAmount = Most;
    Balances::AddRedDiamonds(1);
    EXPECT_EQ(Balances::RedDiamondsAmount, Most);
}

TEST_F(BalancesTest, TellsOfRealChangesAndIsHeardNowAndThen) {
    Balances::MoneyAmount = 5;  // in the first tenth of a second no sound plays
    EXPECT_EQ(Balances::takeMoneyAudioInterval, 0.1f);
    EXPECT_EQ(changes, 1);
    app.Advance(200ms);
    Balances::AddMoney(1);
    float quietUntil = Balances::takeMoneyAudioInterval;
    EXPECT_GE(quietUntil, 0.3f);
    EXPECT_LE(quietUntil, 0.5f);
    app.Advance(50ms);
    Balances::AddMoney(1);
    EXPECT_EQ(Balances::takeMoneyAudioInterval, quietUntil);
    EXPECT_EQ(changes, 3);
    app.Advance(1s);
    Balances::MoneyAmount = 7;
    EXPECT_EQ(Balances::takeMoneyAudioInterval, quietUntil);
    EXPECT_EQ(changes, 3);
    Balances::TrySpendMoney(1);
    EXPECT_GT(Balances::takeMoneyAudioInterval, quietUntil);
    Balances::TicketsAmount = 1;
    EXPECT_EQ(changes, 5);
}

}  // namespace
}  // namespace Game
