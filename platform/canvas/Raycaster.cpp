#include "platform/canvas/Raycaster.h"

#include "platform/canvas/Canvas.h"
#include "platform/core/TypeRegistry.h"

namespace platform {

Graphic* Raycaster::GraphicAt(Vector2 pixel) const {
    auto canvas = Canvas::Around(Owner());
    return canvas ? canvas->GraphicAt(pixel) : nullptr;
}

void RegisterRaycaster(TypeRegistry& types) { AddComponent<Raycaster>(types, "Platform.Raycaster"); }

}  // namespace platform
