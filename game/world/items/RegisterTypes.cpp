#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterItemSO, RegisterInventory, RegisterPlayerInventoryModule;

void RegisterItemsTypes(TypeRegistry& types) {
    AddTypes(types, "Game", {RegisterItemSO, RegisterInventory, RegisterPlayerInventoryModule});
}

}  // namespace Game
