#include "platform/canvas/CanvasPart.h"

#include "platform/canvas/Canvas.h"

namespace platform {

void CanvasPart::ChangeParts() {
    ++changeCount;
    Canvas::RankAgain();
    if (shownBy) shownBy->parts = true;
    if (auto canvas = Owner().IsActive() ? Canvas::Around(Owner()) : nullptr) canvas->changes->parts = true;
}

}  // namespace platform
