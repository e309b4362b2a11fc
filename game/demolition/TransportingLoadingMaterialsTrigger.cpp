#include "game/demolition/TransportingLoadingMaterialsTrigger.h"

#include <algorithm>

#include "game/demolition/DemolitionBuilding.h"
#include "game/demolition/TransportingVehicleController.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {

void TransportingLoadingMaterialsTrigger::Describe(TypeBuilder<TransportingLoadingMaterialsTrigger>& type) {
    type.Field<&TransportingLoadingMaterialsTrigger::materialName>()
        .Field<&TransportingLoadingMaterialsTrigger::triggerLayerMask>()
        .Field<&TransportingLoadingMaterialsTrigger::loadingInterval>();
}

void TransportingLoadingMaterialsTrigger::OnInside(Collider& other) {
    auto truck = TransportingVehicleController::Of(other, triggerLayerMask);
    if (!truck || truck->IsFull() || !lastLoadTime.IsDue(World().Time().Time(), loadingInterval)) return;
    auto building = Find<DemolitionBuilding>();
    if (materialName != CargoType::Rubble || !building || !building->CanGetRubble() ||
        building->AllRubbleTaken())
        return;
    truck->ClearCargo(CargoType::BuildingMaterials);
    auto wanted = std::min(truck->LeftEmptyCargoSize(), truck->Portion());
    if (truck->LoadCargo(CargoType::Rubble, building->GetRubble(wanted))) truck->rubbleSource = building;
}

void RegisterTransportingLoadingMaterialsTrigger(TypeRegistry& types) {
    AddComponent<TransportingLoadingMaterialsTrigger>(types, "Game.TransportingLoadingMaterialsTrigger");
}

}  // namespace Game
