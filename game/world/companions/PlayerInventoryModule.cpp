#include "game/world/companions/PlayerInventoryModule.h"

#include "game/world/vehicles/PlayerInteraction.h"
#include "platform/core/TypeSource.h"

namespace Game {

void ItemSO::Describe(TypeBuilder<ItemSO>& type) { type.Field<&ItemSO::uniqueName>(); }
void Item::Describe(TypeBuilder<Item>& type) { type.Field<&Item::itemSO>(); }
void PlayerInventoryModule::Describe(TypeBuilder<PlayerInventoryModule>& type) {
    type.Field<&PlayerInventoryModule::slots>();
}

ItemSO* PlayerInventoryModule::ItemIn(size_t slot) const {
    return slot < slots.size() ? slots[slot].itemSO.get() : nullptr;
}

bool PlayerInventoryModule::inCar() const {
    auto interaction = Find<PlayerInteraction>();
    return interaction && interaction->ride.IsOn();
}

void RegisterPlayerInventoryModule(TypeRegistry& types) {
    types.Add<ItemSO>("Game.ItemSO");
    types.Add<CompanionItemSO, ItemSO>("Game.CompanionItemSO");
    types.Add<OutfitItemSO, ItemSO>("Game.OutfitItemSO");
    types.Add<Item>("Game.Item");
    AddComponent<PlayerInventoryModule>(types, "Game.PlayerInventoryModule");
}

}  // namespace Game
