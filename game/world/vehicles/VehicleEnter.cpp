#include "game/world/vehicles/VehicleEnter.h"

namespace Game {

void VehicleEnter::Describe(TypeBuilder<VehicleEnter>& type) {
    type.Field<&VehicleEnter::VehicleSync>().Field<&VehicleEnter::SeatID>();
}

bool VehicleEnter::CanPlayerEnter() const {
    return VehicleSync && !VehicleSync->isLockedNoBought && !VehicleSync->isLocked;
}

void RegisterVehicleEnter(TypeRegistry& types) {
    AddComponent<VehicleEnter>(types, "VehicleEnterExit.VehicleEnter");
}

}  // namespace Game
