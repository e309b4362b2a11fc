#include "game/world/spare/CameraAvoidance.h"

#include <algorithm>

#include "game/base/LayerMasks.h"
#include "game/base/Smoothing.h"
#include "game/world/controls/CameraFollow.h"
#include "platform/cameras/CameraRig.h"
#include "platform/cameras/CameraStages.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Physics.h"

namespace Game {

void CameraAvoidance::Describe(TypeBuilder<CameraAvoidance>& type) {
    using T = CameraAvoidance;
    type.Field<&T::minCameraDistance>()
        .Field<&T::maxCameraDistance>()
        .Field<&T::dampingTime>()
        .Field<&T::changeCameraDistanceTime>()
        .Field<&T::returnToInitPositionTime>()
        .Field<&T::avoidCollisionTime>()
        .Field<&T::obstacleAvoidance>()
        .Field<&T::rayTarget>()
        .Field<&T::obstacleLayers>()
        .Field<&T::rayLayerName>();
}

void CameraAvoidance::OnCreate() {
    virtualCamera = Find<CameraRig>();
    follow3d = virtualCamera ? virtualCamera->Stage<ThirdPersonStage>() : nullptr;
    vehicleCameraFollow = Find<CameraFollow>();
    if (follow3d) follow3d->distance = maxCameraDistance;
    if (vehicleCameraFollow) vehicleCameraFollow->distance = maxCameraDistance;
    targetCameraDistance = maxCameraDistance;
    delta = maxCameraDistance - minCameraDistance;
}

bool CameraAvoidance::IsObstacle(const Collider& other) const {
    return obstacleAvoidance && !other.isZone && IsOn(obstacleLayers, other.Owner());
}

void CameraAvoidance::OnInside(Collider& other) {
    if (!IsObstacle(other)) return;
    isColliding = true;
    coll = &other.Owner();
}

void CameraAvoidance::OnLeave(Collider& other) {
    if (IsObstacle(other)) isColliding = false;
}

void CameraAvoidance::CastRay() {
    rayColl = nullptr;
    if (!rayTarget) return;
    auto way = rayTarget->Position() - Owner().Position();
    auto hit =
        Physics::Current().Cast({Owner().Position(), Normalized(way), 2 * maxCameraDistance}, obstacleLayers);
    if (!hit || hit->collider->Owner().Layer() == Layers::ByName(rayLayerName)) return;
    isColliding = true;
    rayColl = &hit->collider->Owner();
}

void CameraAvoidance::OnFrame() {
    auto seconds = World().Time().Delta();
    if (!obstacleAvoidance || seconds <= 0) return;
    CastRay();
    (isColliding ? timeSinceCollision : collisionTime) = 0;
    (isColliding ? collisionTime : timeSinceCollision) += seconds;
    auto most = delta * seconds / changeCameraDistanceTime;
    if (timeSinceCollision > returnToInitPositionTime)
        targetCameraDistance = MoveTowards(targetCameraDistance, maxCameraDistance, most);
    if (collisionTime > avoidCollisionTime)
        targetCameraDistance = MoveTowards(targetCameraDistance, minCameraDistance, most);

    auto approach = [&](float& value) {
        value = std::clamp(Smooth(value, targetCameraDistance, v, dampingTime, seconds), minCameraDistance,
                           maxCameraDistance);
    };
    if (follow3d) {
        approach(follow3d->distance);
    } else if (vehicleCameraFollow) {
        approach(vehicleCameraFollow->height);
    }
}

void RegisterCameraAvoidance(TypeRegistry& types) {
    AddComponent<CameraAvoidance>(types, "Game.CameraAvoidance");
}

}  // namespace Game
