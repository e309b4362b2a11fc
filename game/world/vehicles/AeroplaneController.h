#pragma once

#include "game/world/vehicles/Vehicle.h"

namespace Game {

/// Marks a kit vehicle that flies: who leaves it at speed falls through the air. What flies it is up to the
/// scene.
class AeroplaneController : public Vehicle {
public:
    static void Describe(TypeBuilder<AeroplaneController>&) {}

    float currentSpeed() const;  ///< km/h
};

}  // namespace Game
