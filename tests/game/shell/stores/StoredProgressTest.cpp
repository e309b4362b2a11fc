#include "game/missions/MissionProgress.h"
#include "game/money/Balances.h"
#include "game/money/UpgradeController.h"
#include "game/shell/stores/AchievementsWindow.h"
#include "game/world/people/CharactersController.h"
#include "tests/game/shell/stores/StoresTest.h"

namespace Game {
namespace {

using StoredProgressTest = StoresTest;

/// If one of these keys or values had another meaning, the players would lose what they own with an update.
TEST_F(StoredProgressTest, OutlivesAnUpdateOfTheGame) {
    auto& storage = Storage::Current();
    for (auto [key, value] : {std::pair{"MoneyAmount", 70},
                              {"RedDiamondsAmount", 8},
                              {"TicketsAmount", 2},
                              {"upgrade_power", 12},
                              {"CarStoreWindow_Is_BoughtTaxi", 5},
                              {"CarStoreWindow_PartialPaymentAmountTruck", 300},
                              {"Boughtrifle", 5},
                              {"Equippedrifle", 5},
                              {"Character3", 5},
                              {"ChoosedCharacter", 3},
                              {"TargetIndexwalker", 2},
                              {"WaitForClaimwalker", 5},
                              {"CurrentMission", 4},
                              {"CurrentGenericMission", 45},
                              {"BonusMissionCounter", 1},
                              {"IsMissionInitialized", 5},
                              {"mission_3", 1}})
        storage.SetInt(key, value);
    storage.SetFloat("CurrentValuewalker", 7.5f);
    for (auto [key, value] :
         {std::pair{"EquipedGunName", "rifle"}, {"EquipedMeleeWeaponName", "bat"}, {"MissionSave", "Corner"}})
        storage.SetString(key, value);

    EXPECT_EQ(Balances::MoneyAmount, 70);
    EXPECT_EQ(Balances::RedDiamondsAmount, 8);
    EXPECT_EQ(Balances::TicketsAmount, 2);
    EXPECT_EQ((UpgradeController::Upgrade{"power", 1, {}}.UpgradeLevel()), 12);
    EXPECT_TRUE(MakeVehicle("Taxi", 500).IsBought());
    EXPECT_EQ(MakeVehicle("Truck", 500).PartialPaymentAmount(), 300);
    EXPECT_TRUE(MakeWeapon("rifle", 200, true).IsBought() && MakeWeapon("rifle", 200, true).IsEquipped());
    EXPECT_EQ(GunStoreWindow::EquipedGunName.Get(), "rifle");
    EXPECT_EQ(GunStoreWindow::EquipedMeleeWeaponName.Get(), "bat");
    CharactersController::CharactersParameters character;
    character.id = 3;
    character.priceItem = {PriceType::Money, 100};
    EXPECT_TRUE(character.IsUnlocked() && character.IsUsed());
    AchievementsWindow::AchievementParameters walker;
    walker.nameLocKey = "walker";
    EXPECT_EQ(walker.TargetIndex(), 2);
    EXPECT_EQ(walker.CurrentValue(), 7.5f);
    EXPECT_TRUE(walker.WaitForClaim());
    EXPECT_EQ(MissionProgress::CurrentMission, 4);
    EXPECT_EQ(MissionProgress::CurrentGenericMission, 45);
    EXPECT_EQ(MissionProgress::BonusMissionCounter, 1);
    EXPECT_TRUE(MissionProgress::IsMissionInitialized && MissionProgress::Completed(3));
    EXPECT_EQ(MissionProgress::MissionSave.Get(), "Corner");
}

}  // namespace
}  // namespace Game
