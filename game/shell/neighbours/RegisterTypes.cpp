#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterPlayerInventoryModule, RegisterZQPluginsBinding, RegisterGadsmeBinding,
    RegisterDroppedMoney, RegisterBSystemUI, RegisterDemolition, RegisterVehiclesController;

void RegisterNeighboursTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterPlayerInventoryModule, RegisterZQPluginsBinding, RegisterGadsmeBinding,
              RegisterDroppedMoney, RegisterBSystemUI, RegisterDemolition, RegisterVehiclesController});
}

}  // namespace Game
