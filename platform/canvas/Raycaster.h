#pragma once

#include "platform/canvas/CanvasPart.h"

namespace platform {

class Graphic;

/// Put this component beside a Canvas to make its graphics touchable. While it is disabled, touches go
/// through the canvas. Inner canvases without a Raycaster use that of the outer canvas.
class Raycaster : public CanvasPart {
public:
    Raycaster() : CanvasPart(Role::Raycaster) {}
    Graphic* GraphicAt(Vector2 pixel) const;  ///< see Canvas::GraphicAt()
};

}  // namespace platform
