#pragma once

#include "platform/core/Math.h"
#include "platform/desktop/Graphics.h"
#include "platform/render/Bounds.h"

namespace platform {

/// A depth map of the scene as seen from the sun. A place behind the stored depth lies in shadow.
class ShadowMap {
public:
    /// Creates a square map with `side` pixels per side. `reach` is the distance from its centre to an edge,
    /// in metres.
    ShadowMap(int side, float reach);

    /// Moves the centre of the map to `middle`. `light` is the rotation of the light. The map moves in whole
    /// pixels, otherwise the edges of shadows would flicker.
    void LookAt(const Vector3& middle, const Quaternion& light);
    const Matrix4& FromWorld() const { return fromWorld; }
    Matrix4 InPicture() const;  ///< like FromWorld(), but gives texture coordinates from 0 to 1
    float Reach() const { return reach; }
    Frustum Casters() const;         ///< to find the meshes that can throw a shadow into the map
    void Begin() const;              ///< clears the map: what is drawn next goes into it
    void Bind(unsigned unit) const;  ///< binds the map to a texture unit

private:
    int side;
    float reach;  ///< metres from the centre of the map to its edge
    Matrix4 fromWorld;
    GraphicsObject frame, depth;
};

}  // namespace platform
