#include "game/world/items/Inventory.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "game/base/LocalizeString.h"
#include "platform/core/Text.h"
#include "platform/core/TypeSource.h"

namespace Game {

void Item::Describe(TypeBuilder<Item>& type) {
    type.Field<&Item::hash>().Field<&Item::currentShelfLifeInSeconds>();
}
void ItemSlot::Describe(TypeBuilder<ItemSlot>& type) {
    type.Field<&ItemSlot::item>().Field<&ItemSlot::amount>();
}
void ItemContainer::Describe(TypeBuilder<ItemContainer>& type) {
    type.Field<&ItemContainer::slots>(Synchronised());
}

/// Writes the shelf life as hours, minutes and seconds. Whole days are left out.
std::string Item::Fill(std::string text) const {
    auto seconds = static_cast<int64_t>(currentShelfLifeInSeconds);
    char time[16];
    std::snprintf(time, sizeof time, "%02d:%02d:%02d", static_cast<int>(seconds / 3600 % 24),
                  static_cast<int>(seconds / 60 % 60), static_cast<int>(seconds % 60));
    if (auto definition = itemSO()) text = definition->Fill(std::move(text));
    return Replaced(text, "{CURRENT_SHELF_LIFE}", time);
}

int32_t ItemSlot::IncreaseBy(int32_t value) {
    auto definition = item.itemSO();
    auto added = value < 0 || !definition ? 0 : std::min(value, definition->stackSize - amount);
    amount += added;
    return added;
}
int32_t ItemSlot::DecreaseBy(int32_t value) {
    auto removed = value < 0 ? 0 : std::min(value, amount);
    amount -= removed;
    return removed;
}
std::string ItemSlot::TooltipText() const {
    return Replaced(item.TooltipText(), "{AMOUNT}", std::to_string(amount));
}

void Inventory::Describe(TypeBuilder<Inventory>& type) {
    type.Method("Add", &Inventory::Add).Method("Remove", &Inventory::Remove);
}

int32_t ItemContainer::GetSlotIndex(const std::string& uniqueName) const {
    for (size_t i = 0; i < slots.size(); ++i) {
        auto definition = slots[i].itemSO();
        if (definition && definition->uniqueName == uniqueName) return static_cast<int32_t>(i);
    }
    return -1;
}

bool Inventory::PossibleToAdd(const Item& item, int32_t amount) const {
    auto definition = item.itemSO();
    if (!definition) return false;
    int64_t remaining = amount;
    for (auto i = FirstOfBag; i < slots.size(); ++i) {
        if (slots[i].amount == 0) {
            remaining -= definition->stackSize;
        } else if (slots[i].item == item) {
            remaining -= definition->stackSize - slots[i].amount;
        }
        if (remaining <= 0) return true;
    }
    return false;
}

bool Inventory::Add(const Item& item, int32_t amount) {
    if (!PossibleToAdd(item, amount)) return false;
    for (auto i = FirstOfBag; i < slots.size() && amount > 0; ++i) {
        if (slots[i].amount > 0 && slots[i].item == item) amount -= slots[i].IncreaseBy(amount);
    }
    for (auto i = FirstOfBag; i < slots.size() && amount > 0; ++i) {
        if (slots[i].amount != 0) continue;
        slots[i].item = item;
        amount -= slots[i].IncreaseBy(amount);
    }
    return amount <= 0;
}

bool Inventory::Remove(const Item& item, int32_t amount) {
    for (auto& slot : slots) {
        if (slot.amount <= 0 || slot.item != item) continue;
        auto removed = slot.DecreaseBy(amount);
        if (removed == amount) return true;
        amount -= removed;
    }
    return false;
}

void RegisterInventory(TypeRegistry& types) {
    types.Add<Item>("Game.Item");
    types.Add<ItemSlot>("Game.ItemSlot");
    AddComponent<ItemContainer, Networked>(types, "Game.ItemContainer");
    AddComponent<Inventory, ItemContainer>(types, "Game.Inventory");
}

}  // namespace Game
