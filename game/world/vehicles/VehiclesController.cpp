#include "game/world/vehicles/VehiclesController.h"

#include <ranges>

#include "game/world/vehicles/VehicleStats.h"

namespace Game {
namespace {

template <class Vehicles, class Condition>
VehicleDriver* First(const Vehicles& vehicles, Condition fits) {
    for (auto& vehicle : vehicles) {
        if (vehicle && fits(*vehicle)) return vehicle;
    }
    return nullptr;
}

/// Returns a condition for First(): the machine is of this kind, and the player owns it.
auto IsUnlocked(bool VehicleStats::* kind) {
    return [kind](const VehicleDriver& vehicle) {
        auto stats = vehicle.Find<VehicleStats>();
        return stats && stats->*kind && stats->IsUnlocked();
    };
}

}  // namespace

void VehiclesController::Describe(TypeBuilder<VehiclesController>& type) {
    type.Field<&VehiclesController::vehiclesDrivers>();
}

VehicleDriver* VehiclesController::GetCurrentVehicle() const {
    return First(vehiclesDrivers, [](const VehicleDriver& vehicle) { return vehicle.isDriverInside(); });
}

VehicleDriver* VehiclesController::GetVehicleDriver(std::string_view name) const {
    return First(vehiclesDrivers, [name](const VehicleDriver& vehicle) {
        return vehicle.Owner().Name().find(name) != std::string::npos;
    });
}

VehicleDriver* VehiclesController::GetUnlockedDemolitionVehicle() const {
    return First(vehiclesDrivers | std::views::reverse, IsUnlocked(&VehicleStats::isDemolitionVehicle));
}
VehicleDriver* VehiclesController::GetUnlockedBulldozerVehicle() const {
    return First(vehiclesDrivers, IsUnlocked(&VehicleStats::isBulldozerVehicle));
}
VehicleDriver* VehiclesController::GetUnlockedTransportVehicle() const {
    return First(vehiclesDrivers, IsUnlocked(&VehicleStats::isTransportVehicle));
}

void RegisterVehiclesController(TypeRegistry& types) {
    AddComponent<VehiclesController>(types, "Game.VehiclesController");
}

}  // namespace Game
