#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterPlayerInventoryModule, RegisterGadsmeBinding;

void RegisterNeighboursTypes(TypeRegistry& types) {
    AddTypes(types, "Game", {RegisterPlayerInventoryModule, RegisterGadsmeBinding});
}

}  // namespace Game
