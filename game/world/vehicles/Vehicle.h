#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Who drives a kit vehicle.
class Vehicle : public Component {
public:
    static void Describe(TypeBuilder<Vehicle>&) {}

    bool canDrive = false;             ///< the player
    bool isControlledByCarAi = false;  ///< a bot on the driver's seat
};

}  // namespace Game
