#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Ref.h"
#include "platform/core/TypeOf.h"

namespace platform {
class Body;
class SceneObject;
}  // namespace platform

namespace Game {

/// How the camera (CameraFollow) follows a machine. See VehicleDriver.
struct CameraParameters {
    static void Describe(TypeBuilder<CameraParameters>& type);

    Ref<Body> vehicleRigidbody;
    Ref<SceneObject> cameraFollowTarget;
    float distance = 8, height = 6;
    bool swingsRound = true;  ///< whether the camera moves to the machine's front while it reverses for long
};

}  // namespace Game
