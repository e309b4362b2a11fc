#pragma once

#include "platform/core/Math.h"
#include "platform/render/Scenery.h"

namespace platform {

/// Sees the scene from its object's place, along its forward axis. Of several the one with the highest depth
/// is shown, among equals the one that was enabled last.
class Camera : public SceneryPart<Camera> {
public:
    static void Describe(TypeBuilder<Camera>& type);

    float fieldOfView = 60;                 ///< degrees from the lower to the upper edge
    float nearest = 0.1f, farthest = 1000;  ///< metres
    Color background{0.1f, 0.12f, 0.16f, 1};
    LayerMask layers = Layers::All;  ///< that it sees
    int32_t depth = 0;

    Matrix4 FromWorld(float aspect) const;  ///< to the screen: x and y from -1 to 1, before the division by w
    Vector2 HalfView(float aspect) const;   ///< how far it sees to the right and up, one metre ahead

    /// Points are in pixels from the lower left corner of the screen, like those of canvases and pointers.
    Vector3 ToScreen(const Vector3& place) const;  ///< z: metres ahead, negative for what is behind
    Vector3 ToWorld(Vector2 point, float ahead) const;
    Ray RayThrough(Vector2 point) const;
};

}  // namespace platform
