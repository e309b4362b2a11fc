#include "game/demolition/WarehouseController.h"

#include <algorithm>

#include "game/base/Show.h"
#include "game/demolition/TransportingVehicleController.h"
#include "game/missions/MissionProgress.h"
#include "game/world/controls/CameraFollow.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {

void WarehouseController::Describe(TypeBuilder<WarehouseController>& type) {
    using T = WarehouseController;
    type.Field<&T::OnVehicleLoadedEvent>()
        .Field<&T::OnVehicleEnteredEvent>()
        .Field<&T::triggerLayerMask>()
        .Field<&T::loadInterval>()
        .Field<&T::allowedWarehouseFromMission>()
        .Field<&T::parkingZone>();
}

void WarehouseController::OnFrame() {
    SetActive(parkingZone, MissionProgress::CurrentMission >= allowedWarehouseFromMission);
}

void WarehouseController::OnInside(Collider& other) {
    constexpr float CameraHeight = 20;
    auto truck = TransportingVehicleController::Of(other, triggerLayerMask);
    if (!truck || truck->IsFull() || truck->IsAnyCargo(CargoType::Rubble)) return;
    if (!lastLoadTime.IsDue(World().Time().Time(), loadInterval)) return;
    CameraFollow::ForceMinHeight(1, CameraHeight);
    truck->LoadCargo(CargoType::BuildingMaterials, std::min(truck->LeftEmptyCargoSize(), truck->Portion()));
    if (truck->IsFull()) OnVehicleLoadedEvent.Run();
    OnVehicleEnteredEvent.Run();
}

void RegisterWarehouseController(TypeRegistry& types) {
    AddComponent<WarehouseController>(types, "Game.WarehouseController");
}

}  // namespace Game
