#pragma once

#include "platform/core/Math.h"
#include "platform/scene/Layers.h"

namespace platform {

/// The bounding sphere of an object or a mesh.
struct Bounds {
    Vector3 center;
    float radius = 0;

    Bounds Transformed(const Matrix4& pose) const;  ///< the sphere after the transform `pose`
};

/// The part of the world that a camera or a shadow map shows. Objects outside needn't be drawn.
class Frustum {
public:
    /// `toScreen` maps the visible part of the world to -1 to 1 on each axis. Distances are measured from
    /// `eye`.
    Frustum(const Matrix4& toScreen, const Vector3& eye);

    bool Intersects(const Bounds& bounds) const;
    float DistanceTo(const Vector3& place) const { return (place - eye).Length(); }

    LayerMask layers = Layers::All;
    float leastSize = 0;     ///< objects are left out if their radius, divided by their distance, is smaller
    bool onlyStill = false;  ///< shows only meshes with MeshView::Role::Still

private:
    struct Plane {
        Vector3 inwards;
        float offset;
    };
    std::array<Plane, 6> planes;
    Vector3 eye;
};

}  // namespace platform
