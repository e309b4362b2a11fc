#pragma once

#include "platform/physics/PhysicsWorld.h"

namespace platform {

/// Whatever touches a box, until the next call.
const std::vector<const btBroadphaseProxy*>& FindNear(const btDbvtBroadphase& broadphase,
                                                      const btVector3& lower, const btVector3& upper);

/// What a ray meets. Bullet finds the candidates, boxes and balls are cut here: Bullet's own cut is slow, and
/// meets a floor of a kilometre up to 17 cm too high or low. What lies around the start is not met.
struct RayWalk : btBroadphaseRayCallback {
    RayWalk(const btVector3& from, const btVector3& to, LayerMask layers, Zones zones);
    void Run(const std::vector<const btBroadphaseProxy*>& near);  ///< only through these
    bool process(const btBroadphaseProxy* proxy) override;

    btVector3 from, to;
    LayerMask layers;
    Zones zones;
    const btCollisionObject* without = nullptr;
    std::vector<RayHit>* all = nullptr;  ///< takes every hit; without it only the nearest counts

    Collider* collider = nullptr;  ///< the nearest
    float share = 1;               ///< of the way to it
    btVector3 normal{0, 0, 0};

private:
    void Cut(Collider& collider, const btCollisionShape& shape, const btTransform& pose,
             const btCollisionObject& thing);
};

}  // namespace platform
