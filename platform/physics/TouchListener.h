#pragma once

#include <array>
#include <span>

#include "platform/core/Math.h"
#include "platform/core/Ref.h"
#include "platform/physics/Collider.h"

namespace platform {

/// How two solid things met. A copy may be kept.
struct Hit {
    struct Point {
        Vector3 place, normal;  ///< the normal points from the other to this one
    };

    Ref<Collider> mine, other;
    Vector3 speed;      ///< of the other as seen from this one, before they met; m/s
    float impulse = 0;  ///< Ns
    std::array<Point, 4> points;
    int pointCount = 0;

    std::span<const Point> Points() const { return {points.data(), static_cast<size_t>(pointCount)}; }
};

/// For components: touches of the colliders on their object, and of those of the Body on it. All touches of a
/// step are told after it, in the order in which the colliders were created. Whoever is told may destroy,
/// disable or move anything: from then on nobody hears more of a touch that this has ended. Disabled
/// components hear as well.
class TouchListener {
public:
    virtual ~TouchListener() = default;

    virtual void OnHit(const Hit& /*hit*/) {}              ///< two solid ones that were apart for 0.1 s
    virtual void OnTouching(Collider& /*other*/) {}        ///< solid, in each further step
    virtual void OnEnter(Collider& /*zoneOrVisitor*/) {}   ///< a zone is involved; both sides hear
    virtual void OnInside(Collider& /*zoneOrVisitor*/) {}  ///< in each further step, also while all sleep
    virtual void OnLeave(Collider& /*zoneOrVisitor*/) {}   ///< not when one is switched off or destroyed
};

}  // namespace platform
