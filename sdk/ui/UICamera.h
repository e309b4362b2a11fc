#pragma once

#include "platform/core/Math.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

/// Converts between screen and world positions for windows. One world unit is one pixel, independent of the
/// cameras in the scene. The functions are the same as those of a scene camera, so code can use either.
class UICamera {
public:
    /// The result is in pixels from the lower left corner.
    Vector3 ToScreen(const Vector3& place) const { return place; }
    Vector3 ToWorld(Vector2 point, float ahead = 0) const { return {point.x, point.y, ahead}; }
};

}  // namespace Veltrane::UI
