
#include "game/base/OwnProgress.h"
#include "game/base/Stored.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

using StoredTest = GameTest;

TEST_F(StoredTest, AFlagIsTrueOnlyInItsOwnForm) {
    StoredFlag one{"one", FlagForm::One}, five{"five", FlagForm::Five}, on{"on", FlagForm::One, true};
    EXPECT_FALSE(one);
    EXPECT_TRUE(on);
    Storage::Current().SetInt("one", 5);
    Storage::Current().SetInt("five", 1);
    EXPECT_FALSE(one);
    EXPECT_FALSE(five);
    five = true;
    EXPECT_EQ(Storage::Current().GetInt("five"), 5);
    on = false;
    EXPECT_FALSE(on);
}

TEST_F(StoredTest, WhatCostsOrPaysDiamondsIsThePlayersInEveryScene) {
    OwnProgress::Current = "quarter ";
    for (auto [key, isEverywhere] : {std::pair{"RedDiamondsAmount", true},
                                     {"Character4", true},
                                     {"Boughtrocket", true},
                                     {"Equippedrocket", true},
                                     {"EquipedGunName", true},
                                     {"TargetIndexwalker", true},
                                     {"MoneyAmount", false},
                                     {"CarStoreWindow_Is_Boughttruck", false},
                                     {"upgrade_loadout", false}}) {
        StoredInt{key} = 5;
        EXPECT_EQ(Storage::Current().Has(key), isEverywhere) << key;
    }
}

}  // namespace
}  // namespace Game
