#pragma once

#include <array>
#include <span>

#include "platform/core/Math.h"
#include "platform/core/Ref.h"
#include "platform/physics/Collider.h"

namespace platform {

/// Describes how two solid colliders have hit each other. You may keep a copy.
struct Hit {
    struct Point {
        Vector3 place, normal;  ///< the normal points from `other` to `mine`
    };

    Ref<Collider> mine, other;
    Vector3 speed;      ///< velocity of `other` relative to `mine` before the collision; m/s
    float impulse = 0;  ///< newton seconds; how hard the colliders hit each other
    std::array<Point, 4> points;
    int pointCount = 0;

    std::span<const Point> Points() const { return {points.data(), static_cast<size_t>(pointCount)}; }
};

/// Interface for components that react to touches. They are notified of touches of the colliders on their
/// object, and if the object has a Body, of all colliders of this Body. Disabled components are notified,
/// too.
///
/// The callbacks run after each step: first OnLeave, then OnHit and OnEnter, then the others, each in the
/// order in which the colliders were created. A callback may destroy, disable or move anything. If this ends
/// a touch, the remaining callbacks for the touch are skipped.
class TouchListener {
public:
    virtual ~TouchListener() = default;

    /// Two solid colliders begin to touch. Not called again if they were apart for less than 0.1 s.
    virtual void OnHit(const Hit& /*hit*/) {}
    /// Two solid colliders still touch. Called in each further step, even while both sleep.
    virtual void OnTouching(Collider& /*other*/) {}
    /// A collider enters a zone. Both sides are notified, each with the other's collider.
    virtual void OnEnter(Collider& /*zoneOrVisitor*/) {}
    /// A collider is still in a zone. Called in each further step, even while both sleep.
    virtual void OnInside(Collider& /*zoneOrVisitor*/) {}
    /// A collider has left a zone. Not called when either collider is disabled or destroyed.
    virtual void OnLeave(Collider& /*zoneOrVisitor*/) {}
};

}  // namespace platform
