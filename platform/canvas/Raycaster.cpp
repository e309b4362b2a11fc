#include "platform/canvas/Raycaster.h"

#include "platform/canvas/Canvas.h"

namespace platform {

Graphic* Raycaster::GraphicAt(Vector2 pixel) const {
    auto canvas = Canvas::Around(Owner());
    return canvas ? canvas->GraphicAt(pixel) : nullptr;
}

}  // namespace platform
