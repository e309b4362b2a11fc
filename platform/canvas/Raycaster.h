#pragma once

#include "platform/canvas/CanvasPart.h"

namespace platform {

class Graphic;

/// Lets touches reach the graphics of the canvas on its object, while it is enabled. A canvas inside without
/// one follows the canvas around it.
class Raycaster : public CanvasPart {
public:
    Raycaster() : CanvasPart(Role::Raycaster) {}
    Graphic* GraphicAt(Vector2 pixel) const;  ///< the topmost on its canvas
};

}  // namespace platform
