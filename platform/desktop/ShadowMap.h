#pragma once

#include "platform/core/Math.h"
#include "platform/desktop/Graphics.h"
#include "platform/render/Bounds.h"

namespace platform {

/// How far the sun's light gets, seen from the sun.
class ShadowMap {
public:
    ShadowMap(int side, float reach);

    /// Looks at the ground around a place. Moves in whole pixels, or the edges of shadows would crawl.
    void LookAt(const Vector3& middle, const Quaternion& light);
    const Matrix4& FromWorld() const { return fromWorld; }
    Matrix4 InPicture() const;  ///< the same from 0 to 1, as pictures are looked up
    float Reach() const { return reach; }
    Sight Casters() const;  ///< what may throw a shadow into it
    void Begin() const;     ///< depth goes here from now on
    void Bind(unsigned unit) const;

private:
    int side;
    float reach;  ///< metres from the middle to an edge
    Matrix4 fromWorld;
    GraphicsName frame, depth;
};

}  // namespace platform
