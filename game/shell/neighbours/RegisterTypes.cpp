#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterZQPluginsBinding, RegisterGadsmeBinding, RegisterDroppedMoney, RegisterBSystemUI,
    RegisterDemolition, RegisterVehiclesController;

void RegisterNeighboursTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterZQPluginsBinding, RegisterGadsmeBinding, RegisterDroppedMoney, RegisterBSystemUI,
              RegisterDemolition, RegisterVehiclesController});
}

}  // namespace Game
