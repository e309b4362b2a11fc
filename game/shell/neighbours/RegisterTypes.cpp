#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterPlayerInventoryModule;

void RegisterNeighboursTypes(TypeRegistry& types) {
    AddTypes(types, "Game", {RegisterPlayerInventoryModule});
}

}  // namespace Game
