#pragma once

#include "game/world/vehicles/Vehicle.h"

namespace Game {

/// Marks a vehicle as an aeroplane: somebody who leaves it at speed falls through the air. This component
/// doesn't move the vehicle.
class AeroplaneController : public Vehicle {
public:
    static void Describe(TypeBuilder<AeroplaneController>&) {}

    float currentSpeed() const;  ///< km/h
};

}  // namespace Game
