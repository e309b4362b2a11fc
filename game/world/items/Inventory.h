#pragma once

#include "game/world/items/ItemSO.h"
#include "platform/network/Networked.h"

namespace Game {

/// An item that somebody can carry. Only two numbers are sent over the network; the rest is in its ItemSO.
struct Item {
    static void Describe(TypeBuilder<Item>& type);
    Item() = default;
    Item(const std::string& uniqueName, float shelfLife)
        : hash(StableHash(uniqueName)), currentShelfLifeInSeconds(shelfLife) {}

    int32_t hash = 0;  ///< StableHash() of the definition's uniqueName; 0: no item
    float currentShelfLifeInSeconds = 0;

    /// The definition; null for an unknown item.
    const ItemSO* itemSO() const { return hash == 0 ? nullptr : ItemSO::GetItemSO(hash); }
    /// Replaces {CURRENT_SHELF_LIFE} and the definition's placeholders in a text: see ItemSO::Fill().
    std::string Fill(std::string text) const;
    std::string TooltipText() const { return itemSO() ? Fill(itemSO()->tooltipText) : std::string(); }
    bool operator==(const Item&) const = default;  ///< equal items can share a slot
};

struct ItemSlot {
    static void Describe(TypeBuilder<ItemSlot>& type);
    Item item;  ///< keeps its value when the slot becomes empty: check `amount` first
    int32_t amount = 0;

    const ItemSO* itemSO() const { return amount > 0 ? item.itemSO() : nullptr; }  ///< null if empty
    int32_t IncreaseBy(int32_t value);  ///< returns how many fitted in
    int32_t DecreaseBy(int32_t value);  ///< returns how many were removed
    std::string TooltipText() const;
};

/// Slots for items, synchronised in multiplayer games: only the host changes them.
class ItemContainer : public Networked {
public:
    static void Describe(TypeBuilder<ItemContainer>& type);

    std::vector<ItemSlot> slots;
    int32_t GetSlotIndex(const std::string& uniqueName) const;  ///< -1: not found
};

/// What a character carries. The first slots hold the items in use, the rest is the bag.
class Inventory : public ItemContainer {
public:
    static void Describe(TypeBuilder<Inventory>& type);

    static constexpr size_t HandSlot = 0, AmmoSlot = 1, OutfitSlot = 2, CompanionSlot = 3, FirstOfBag = 4;

    // These two functions use only the bag. Add() adds the whole amount or nothing. Unknown items can't be
    // added.
    bool PossibleToAdd(const Item& item, int32_t amount) const;
    bool Add(const Item& item, int32_t amount);
    /// Removes items from all slots. False if there were fewer than `amount`; those are removed nonetheless.
    bool Remove(const Item& item, int32_t amount);
};

}  // namespace Game
