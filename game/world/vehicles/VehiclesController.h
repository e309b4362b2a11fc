#pragma once

#include <vector>

#include "game/base/Static.h"
#include "game/world/vehicles/VehicleDriver.h"

namespace Game {

/// The machines that are parked in the scene.
class VehiclesController : public Component {
public:
    static void Describe(TypeBuilder<VehiclesController>& type);

    static inline Static<WeakRef<VehiclesController>> Instance;

    std::vector<Ref<VehicleDriver>> vehiclesDrivers;

    // Each returns null when there is no such machine
    VehicleDriver* GetCurrentVehicle() const;  ///< the one that somebody drives
    VehicleDriver* GetVehicleDriver(std::string_view name) const;
    VehicleDriver* GetUnlockedDemolitionVehicle() const;  ///< the last one in the list of machines
    VehicleDriver* GetUnlockedBulldozerVehicle() const;
    VehicleDriver* GetUnlockedTransportVehicle() const;

    void OnCreate() override { Instance = this; }
};

}  // namespace Game
