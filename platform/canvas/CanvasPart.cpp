#include "platform/canvas/CanvasPart.h"

#include "platform/canvas/Canvas.h"

namespace platform {

void CanvasPart::ChangeParts() {
    if (!canvases) return;  // the part was never enabled, so no canvas shows it
    ++canvases->changeCount;
    canvases->isStale = true;
    if (shownBy) shownBy->parts = true;
    if (auto canvas = Owner().IsActive() ? Canvas::Around(Owner()) : nullptr) canvas->changes->parts = true;
}

}  // namespace platform
