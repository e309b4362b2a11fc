#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Ref.h"
#include "platform/core/TypeOf.h"

namespace platform {
class Body;
class SceneObject;
}  // namespace platform

namespace Game {

/// How the vehicle camera sees a driver vehicle.
struct CameraParameters {
    static void Describe(TypeBuilder<CameraParameters>& type);

    Ref<Body> vehicleRigidbody;
    Ref<SceneObject> cameraFollowTarget;
    float distance = 8, height = 6;
    bool swingsRound = true;  ///< before it, while it reverses
};

}  // namespace Game
