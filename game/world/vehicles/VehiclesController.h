#pragma once

#include <vector>

#include "game/base/Static.h"
#include "game/world/vehicles/VehicleDriver.h"

namespace Game {

/// Finds machines, for example excavators, among those in the scene.
class VehiclesController : public Component {
public:
    static void Describe(TypeBuilder<VehiclesController>& type);

    static inline Static<WeakRef<VehiclesController>> Instance;

    std::vector<Ref<VehicleDriver>> vehiclesDrivers;

    // These functions find a machine, or return null. "Unlocked" means that the player owns the machine.
    VehicleDriver* GetCurrentVehicle() const;  ///< the machine that has a driver
    VehicleDriver* GetVehicleDriver(std::string_view name) const;
    VehicleDriver* GetUnlockedDemolitionVehicle() const;  ///< if there are several, the last in the list
    VehicleDriver* GetUnlockedBulldozerVehicle() const;
    VehicleDriver* GetUnlockedTransportVehicle() const;

    void OnCreate() override { Instance = this; }
};

}  // namespace Game
