#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/Layers.h"

namespace platform {
class CameraRig;
class ThirdPersonStage;
}  // namespace platform

namespace Game {

class CameraFollow;

/// Moves the camera closer to its target while something stands between them.
class CameraAvoidance : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<CameraAvoidance>& type);

    float minCameraDistance = 4, maxCameraDistance = 9;
    WeakRef<CameraRig> virtualCamera;
    ThirdPersonStage* follow3d = nullptr;  ///< sets the distance of virtualCamera; may be null
    WeakRef<CameraFollow> vehicleCameraFollow;
    float targetCameraDistance = 0;
    // In seconds. The camera moves closer when an obstacle has been in the way for avoidCollisionTime, and
    // back when it has been gone for returnToInitPositionTime. The whole way takes changeCameraDistanceTime.
    // dampingTime smooths the movement.
    float dampingTime = 0.5f, changeCameraDistanceTime = 2, returnToInitPositionTime = 2,
          avoidCollisionTime = 0.5f;
    bool obstacleAvoidance = true;
    float v = 0;
    bool isColliding = false;
    float timeSinceCollision = 0, collisionTime = 0;
    float delta = 0;
    Ref<SceneObject> rayTarget;
    LayerMask obstacleLayers = 0;
    std::string rayLayerName;
    WeakRef<SceneObject> rayColl, coll;

    void OnCreate() override;
    void OnStep() override { isColliding = false; }
    void OnFrame() override;
    void OnEnter(Collider& other) override { OnInside(other); }
    void OnInside(Collider& other) override;
    void OnLeave(Collider& other) override;

private:
    bool IsObstacle(const Collider& other) const;
    void CastRay();
};

}  // namespace Game
