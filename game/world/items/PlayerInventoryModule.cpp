#include "game/world/items/PlayerInventoryModule.h"

#include "game/world/vehicles/PlayerInteraction.h"
#include "platform/core/TypeSource.h"

namespace Game {

const ItemSO* PlayerInventoryModule::ItemIn(size_t slot) const {
    return slot < slots.size() ? slots[slot].itemSO() : nullptr;
}

bool PlayerInventoryModule::inCar() const {
    auto interaction = Find<PlayerInteraction>();
    return interaction && interaction->ride.IsOn();
}

void RegisterPlayerInventoryModule(TypeRegistry& types) {
    AddComponent<PlayerInventoryModule, Inventory>(types, "Game.PlayerInventoryModule");
}

}  // namespace Game
