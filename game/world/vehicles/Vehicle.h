#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Stores who drives a car or an aeroplane. Base class of CarController and AeroplaneController.
class Vehicle : public Component {
public:
    static void Describe(TypeBuilder<Vehicle>&) {}

    bool canDrive = false;             ///< the player drives
    bool isControlledByCarAi = false;  ///< a bot drives
};

}  // namespace Game
