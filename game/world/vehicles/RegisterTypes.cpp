#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterCarController, RegisterAeroplaneController, RegisterVehicleSync, RegisterVehicleEnter,
    RegisterPlayerInteraction, RegisterVehicleHealth, RegisterExplodedVehicle,
    RegisterVehicleMeshesDeformation, RegisterDamageHandler, RegisterVehicleController, RegisterVehicleDriver,
    RegisterTriggerDriverEnterPoint, RegisterVehiclesCaterpillar, RegisterVehicleStats, RegisterVehicleFit,
    RegisterVehiclesController, RegisterEngineSound, RegisterBumper, RegisterTowTruck, RegisterUIVehicleStats,
    RegisterLitLamps;

void RegisterVehiclesTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterCarController,
              RegisterAeroplaneController,
              RegisterVehicleSync,
              RegisterVehicleEnter,
              RegisterPlayerInteraction,
              RegisterVehicleHealth,
              RegisterExplodedVehicle,
              RegisterVehicleMeshesDeformation,
              RegisterDamageHandler,
              RegisterVehicleController,
              RegisterVehicleDriver,
              RegisterTriggerDriverEnterPoint,
              RegisterVehiclesCaterpillar,
              RegisterVehicleStats,
              RegisterVehicleFit,
              RegisterVehiclesController,
              RegisterEngineSound,
              RegisterBumper,
              RegisterTowTruck,
              RegisterUIVehicleStats,
              RegisterLitLamps});
}

}  // namespace Game
