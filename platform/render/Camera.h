#pragma once

#include "platform/core/Math.h"
#include "platform/render/Scenery.h"

namespace platform {

/// Shows the scene from the position of its object, along the object's forward axis. If several cameras are
/// enabled, the screen shows the one with the highest `depth`; if these are equal, the one enabled last.
class Camera : public SceneryPart<Camera> {
public:
    static constexpr Vector4 NoCut{0, 0, 0, 1};  ///< the value of `cut` with which everything is drawn

    static void Describe(TypeBuilder<Camera>& type);

    float fieldOfView = 60;                 ///< degrees, from the lower to the upper edge of the screen
    float nearest = 0.1f, farthest = 1000;  ///< metres; only what lies between them is drawn
    Color background{0.1f, 0.12f, 0.16f, 1};
    LayerMask layers = Layers::All;  ///< the layers that the camera shows
    int32_t depth = 0;
    /// Only what lies in front of this plane is drawn. x, y, z: the plane's normal; w: minus its distance
    /// from the origin. The default is no plane.
    Vector4 cut = NoCut;

    /// Transforms from the world to clip space (-1 to 1 after the division by w).
    Matrix4 FromWorld(float aspect) const;
    /// Metres from the plane `cut` to a place; negative if the place isn't drawn.
    float BeforeCut(const Vector3& place) const;
    /// Where the line from the camera to `place` begins to be visible: at the camera, or at the plane `cut`.
    /// If the plane hides `place` itself, this is a point close to it.
    Vector3 FirstSeen(const Vector3& place) const;
    /// Half the width and height of what is visible one metre ahead of the camera.
    Vector2 HalfView(float aspect) const;

    /// Screen positions are in pixels from the lower left corner, like those of canvases and pointers.
    Vector3 ToScreen(const Vector3& place) const;  ///< z: metres ahead of the camera, negative behind it
    Vector3 ToWorld(Vector2 point, float ahead) const;
    Ray RayThrough(Vector2 point) const;  ///< begins at the plane `cut` if the camera is behind it
};

}  // namespace platform
