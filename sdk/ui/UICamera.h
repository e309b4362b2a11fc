#pragma once

#include "platform/core/Math.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

/// How the player sees the windows: straight on, a unit of the world for each pixel, whatever the cameras in
/// the scene do. Used like one of those, so that what follows a place on the screen need not know which it
/// is.
class UICamera {
public:
    /// In pixels from the lower left corner.
    Vector3 ToScreen(const Vector3& place) const { return place; }
    Vector3 ToWorld(Vector2 point, float ahead = 0) const { return {point.x, point.y, ahead}; }
};

}  // namespace Veltrane::UI
