#include "game/demolition/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterDemolitionBuilding, RegisterDemolitionBuildingChunk, RegisterDemolitionBuildingPart,
    RegisterDemolitionVehicleController, RegisterDemolitionRigidbodyController,
    RegisterTransportingVehicleController, RegisterTransportingLoadingMaterialsTrigger,
    RegisterDestroyingMachineController, RegisterWarehouseController, RegisterConstructionBuildingController,
    RegisterCompactorVehicleController, RegisterTriggerInGameButton, RegisterDemolitionConstructionManager,
    RegisterSceneHelpers, RegisterDemolitionSpareHelpers, RegisterProgressGoal;

void RegisterDemolitionTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterDemolitionBuildingPart, RegisterDemolitionBuildingChunk, RegisterDemolitionBuilding,
              RegisterDemolitionVehicleController, RegisterDemolitionRigidbodyController,
              RegisterTransportingVehicleController, RegisterTransportingLoadingMaterialsTrigger,
              RegisterDestroyingMachineController, RegisterWarehouseController,
              RegisterConstructionBuildingController, RegisterCompactorVehicleController,
              RegisterTriggerInGameButton, RegisterDemolitionConstructionManager, RegisterSceneHelpers,
              RegisterDemolitionSpareHelpers, RegisterProgressGoal});
}

}  // namespace Game
