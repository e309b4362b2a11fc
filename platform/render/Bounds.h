#pragma once

#include "platform/core/Math.h"
#include "platform/scene/Layers.h"

namespace platform {

/// A ball that holds all of something.
struct Bounds {
    Vector3 center;
    float radius = 0;

    Bounds In(const Matrix4& pose) const;  ///< placed, turned and stretched
};

/// The part of the world that a camera or a light takes in.
class Sight {
public:
    Sight(const Matrix4& toScreen, const Vector3& eye);

    bool Meets(const Bounds& bounds) const;
    float DistanceTo(const Vector3& place) const { return (place - eye).Length(); }

    LayerMask layers = Layers::All;
    float leastSize = 0;     ///< radius, as a share of the distance, below which nothing is worth drawing
    bool onlyStill = false;  ///< sees nothing that moves

private:
    struct Plane {
        Vector3 inwards;
        float offset;
    };
    std::array<Plane, 6> planes;
    Vector3 eye;
};

}  // namespace platform
