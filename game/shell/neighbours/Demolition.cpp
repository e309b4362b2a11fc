#include "game/shell/neighbours/Demolition.h"

namespace Game {

void TransportingVehicleController::Describe(TypeBuilder<TransportingVehicleController>& type) {
    type.Field<&TransportingVehicleController::baseCargoSize>();
}

void RegisterDemolition(TypeRegistry& types) {
    AddComponent<DemolitionBuilding>(types, "Game.DemolitionBuilding");
    AddComponent<TransportingVehicleController>(types, "Game.TransportingVehicleController");
    AddComponent<ConstructionBuildingController>(types, "Game.ConstructionBuildingController");
    AddComponent<DestroyingMachineController>(types, "Game.DestroyingMachineController");
    AddComponent<WarehouseController>(types, "Game.WarehouseController");
    AddComponent<DemolitionRigidbodyActivator>(types, "Game.DemolitionRigidbodyActivator");
}

}  // namespace Game
