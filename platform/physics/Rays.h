#pragma once

#include "platform/physics/PhysicsWorld.h"

namespace platform {

/// Finds everything whose bounding box overlaps a box. The result is valid until the next call.
const std::vector<const btBroadphaseProxy*>& FindNear(const btDbvtBroadphase& broadphase,
                                                      const btVector3& lower, const btVector3& upper);

/// A ray cast. Bullet finds the candidates, but boxes and balls are tested here: Bullet's own test is slow
/// and inexact. On a floor that is one kilometre wide, its hits are up to 17 cm too high or too low.
/// Colliders that contain the start of the ray are not hit.
struct RayWalk : btBroadphaseRayCallback {
    RayWalk(const btVector3& from, const btVector3& to, LayerMask layers, Zones zones);
    /// Tests everything along the ray. Unlike btDbvtBroadphase::rayTest(), it may be called during another
    /// query, for example by the filter of Physics::CastBall().
    void Run(const btDbvtBroadphase& broadphase);
    /// Tests only these candidates, which FindNear() returned.
    void Run(const std::vector<const btBroadphaseProxy*>& near);
    bool process(const btBroadphaseProxy* proxy) override;

    btVector3 from, to;
    LayerMask layers;
    Zones zones;
    const btCollisionObject* without = nullptr;  ///< this object is ignored; may be null
    std::vector<RayHit>* all = nullptr;  ///< if set, receives all hits, and the fields below stay unchanged

    Collider* collider = nullptr;  ///< the nearest collider that was hit, or null
    float share = 1;               ///< where it was hit: 0 is at `from`, 1 at `to`
    btVector3 normal{0, 0, 0};

private:
    /// Tests one shape, and stores the hit if there is one.
    void Cut(Collider& collider, const btCollisionShape& shape, const btTransform& pose,
             const btCollisionObject& thing);
};

}  // namespace platform
