#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/people/PlayerNutritionModule.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

class InventoryTest : public GameTest {
protected:
    InventoryTest() {
        Resources::Current().Provide("Game/Multiplayer/items", R"({"items": [
            { "uniqueName": "nail", "stackSize": 3, "tooltipText": "{NAME}, {AMOUNT} for {PRICE}", "price": 2 },
            { "$type": "Game.ConsumableItemSO", "uniqueName": "bread", "stackSize": 9, "nutrition": 25,
              "tooltipText": "{NUTRITION} {CURRENT_SHELF_LIFE}" },
            { "$type": "Game.WeaponItemSO", "uniqueName": "bow", "_requiredAmmo": "nail" }]})");
    }
    void HaveSlots(size_t count) { bag.slots.assign(count, {}); }
    std::vector<int32_t> Amounts() const {
        std::vector<int32_t> amounts;
        for (auto& slot : bag.slots) amounts.push_back(slot.amount);
        return amounts;
    }
    Inventory& bag = *World::Current().Create("Anna")->Add<Inventory>();
    const Item nail{"nail", 0};
};

TEST_F(InventoryTest, TheBagTakesAllOrNothing) {
    HaveSlots(4);  // four slots: the player has no bag
    EXPECT_FALSE(bag.Add(nail, 1));
    HaveSlots(6);
    EXPECT_FALSE(bag.Add(nail, 7));
    EXPECT_FALSE(bag.Add({"unknown", 0}, 1));
    EXPECT_EQ(Amounts(), (std::vector<int32_t>(6)));
    EXPECT_TRUE(bag.Add(nail, 4));
    EXPECT_TRUE(bag.Add(nail, 1));
    EXPECT_EQ(Amounts(), (std::vector<int32_t>{0, 0, 0, 0, 3, 2}));
}

TEST_F(InventoryTest, FoodOfAnotherAgeDoesntStack) {
    HaveSlots(7);
    EXPECT_TRUE(bag.Add({"bread", 60}, 1));
    EXPECT_TRUE(bag.Add({"bread", 59}, 1));
    EXPECT_EQ(Amounts(), (std::vector<int32_t>{0, 0, 0, 0, 1, 1, 0}));
    EXPECT_EQ(bag.GetSlotIndex("bread"), 4);
    EXPECT_EQ(bag.GetSlotIndex("nail"), -1);
}

TEST_F(InventoryTest, ThingsAreTakenFromEverywhere) {
    HaveSlots(6);
    bag.slots[0] = bag.slots[5] = {nail, 2};
    EXPECT_TRUE(bag.Remove(nail, 0));
    EXPECT_TRUE(bag.Remove(nail, 3));
    EXPECT_EQ(Amounts(), (std::vector<int32_t>{0, 0, 0, 0, 0, 1}));
    EXPECT_FALSE(bag.Remove(nail, 2));
    EXPECT_EQ(Amounts(), std::vector<int32_t>(6));
    EXPECT_FALSE(bag.slots[0].itemSO());  // an empty slot reports no item, though it still stores one
}

TEST_F(InventoryTest, TextsTellWhatAThingIs) {
    EXPECT_EQ(StableHash("A"), 778);
    EXPECT_EQ((ItemSlot{nail, 2}.TooltipText()), "nail, 2 for 2");
    EXPECT_EQ((Item{"bread", 90000}.TooltipText()), "+25 01:00:00");
}

TEST_F(InventoryTest, UsingThingsUsesThemUp) {
    HaveSlots(5);
    auto bow = dynamic_cast<const UseableItemSO*>(ItemSO::GetItemSO("bow"));
    auto bread = dynamic_cast<const ConsumableItemSO*>(ItemSO::GetItemSO("bread"));
    ASSERT_TRUE(bow && bread);
    bag.slots[4] = {{"bread", 60}, 1};
    bread->Use(bag, 4);
    bow->Use(bag, 0);
    EXPECT_EQ(Amounts(), (std::vector<int32_t>{0, -1, 0, 0, 0}));
    PlayerNutritionModule anna;
    anna.value = 90;
    bread->ApplyEffects(anna);
    EXPECT_EQ(anna.value, 100);
}

TEST_F(InventoryTest, TwoThingsOfOneNameLeaveAllAsItWas) {
    auto nail = ItemSO::GetItemSO("nail");
    ItemSO::Load();
    ASSERT_TRUE(nail);
    EXPECT_EQ(nail->uniqueName, "nail") << "a second load keeps what is in use";
    Resources::Current().Provide("Game/Multiplayer/items",
                                 R"({"items": [{ "uniqueName": "a" }, { "uniqueName": "a" },
                                               { "uniqueName": "a" }, { "uniqueName": "b" }]})");
    log.Clear();
    ItemSO::Load();
    EXPECT_TRUE(ItemSO::GetItemSO("nail") && !ItemSO::GetItemSO("b"));
    EXPECT_EQ(
        log.Texts(LogLevel::Error),
        std::vector<std::string>{R"(Multiple item scriptable objects with the name "a" have been found.)"});
}

}  // namespace
}  // namespace Game
