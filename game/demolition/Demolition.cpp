#include "game/demolition/Demolition.h"

namespace Game {

void TransportingVehicleController::Describe(TypeBuilder<TransportingVehicleController>& type) {
    type.Field<&TransportingVehicleController::baseCargoSize>();
}

bool TransportingVehicleController::CanTakeNoMoreRubble() const {
    if (cargoLoadedSize >= MaxCargoSize()) return true;
    return currentCargoType == "rubble" && cargoLoadedSize > 0 && rubbleSource &&
           rubbleSource->AllRubbleTaken;
}

std::optional<Vector3> TransportingVehicleController::NextStop(std::string_view missionType) const {
    auto shredder = DestroyingMachineController::Ins->Get();
    if (missionType == "transport_rubble" && shredder && CanTakeNoMoreRubble())
        return shredder->TargetPosition();
    auto warehouse = WarehouseController::Ins->Get();
    if (missionType == "transport_construction_materials" && warehouse && cargoLoadedSize < MaxCargoSize() &&
        !ConstructionBuildingController::BuildingInProgress)
        return warehouse->TargetPosition();
    return {};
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
