#pragma once

#include "game/world/items/ItemSO.h"
#include "platform/network/Networked.h"

namespace Game {

/// One thing of a kind. It travels as two numbers; what they mean, each program knows.
struct Item {
    static void Describe(TypeBuilder<Item>& type);
    Item() = default;
    Item(const std::string& uniqueName, float shelfLife)
        : hash(StableHash(uniqueName)), currentShelfLifeInSeconds(shelfLife) {}

    int32_t hash = 0;
    float currentShelfLifeInSeconds = 0;

    const ItemSO* itemSO() const { return hash == 0 ? nullptr : ItemSO::GetItemSO(hash); }
    /// Of a text about it, or of its definition's own.
    std::string Fill(std::string text) const;
    std::string TooltipText() const { return itemSO() ? Fill(itemSO()->tooltipText) : std::string(); }
    bool operator==(const Item&) const = default;  ///< they stack
};

struct ItemSlot {
    static void Describe(TypeBuilder<ItemSlot>& type);
    Item item;  ///< stays behind in an empty slot
    int32_t amount = 0;

    const ItemSO* itemSO() const { return amount > 0 ? item.itemSO() : nullptr; }  ///< none when it is empty
    int32_t IncreaseBy(int32_t value);  ///< gives how many found room
    int32_t DecreaseBy(int32_t value);  ///< gives how many there were
    std::string TooltipText() const;
};

/// Slots with things in them, which everybody sees alike; the host changes them.
class ItemContainer : public Networked {
public:
    static void Describe(TypeBuilder<ItemContainer>& type);

    std::vector<ItemSlot> slots;
    int32_t GetSlotIndex(const std::string& uniqueName) const;  ///< -1: there is none
};

/// What is in use, then the bag.
class Inventory : public ItemContainer {
public:
    static void Describe(TypeBuilder<Inventory>& type);

    static constexpr size_t HandSlot = 0, AmmoSlot = 1, OutfitSlot = 2, CompanionSlot = 3, FirstOfBag = 4;

    // Into the bag, all or nothing. An unknown item finds no room.
    bool PossibleToAdd(const Item& item, int32_t amount) const;
    bool Add(const Item& item, int32_t amount);
    /// From everywhere. False when there were fewer; those are gone, too.
    bool Remove(const Item& item, int32_t amount);
};

}  // namespace Game
