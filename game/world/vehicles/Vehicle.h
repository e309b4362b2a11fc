#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Tells who drives a kit vehicle. Base class of CarController and AeroplaneController.
class Vehicle : public Component {
public:
    static void Describe(TypeBuilder<Vehicle>&) {}

    bool canDrive = false;             ///< the player drives
    bool isControlledByCarAi = false;  ///< a bot drives
};

}  // namespace Game
