#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterCarController, RegisterVehicleSync, RegisterVehicleEnter, RegisterPlayerInteraction,
    RegisterVehicleHealth, RegisterExplodedVehicle, RegisterVehicleMeshesDeformation, RegisterDamageHandler,
    RegisterVehicleController, RegisterVehicleDriver, RegisterTriggerDriverEnterPoint,
    RegisterVehiclesCaterpillar, RegisterVehicleStats, RegisterVehicleFit, RegisterVehiclesController,
    RegisterEngineSound, RegisterBumper, RegisterTowTruck;

void RegisterVehiclesTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterCarController, RegisterVehicleSync, RegisterVehicleEnter, RegisterPlayerInteraction,
              RegisterVehicleHealth, RegisterExplodedVehicle, RegisterVehicleMeshesDeformation,
              RegisterDamageHandler, RegisterVehicleController, RegisterVehicleDriver,
              RegisterTriggerDriverEnterPoint, RegisterVehiclesCaterpillar, RegisterVehicleStats,
              RegisterVehicleFit, RegisterVehiclesController, RegisterEngineSound, RegisterBumper,
              RegisterTowTruck});
}

}  // namespace Game
