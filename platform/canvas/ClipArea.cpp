#include "platform/canvas/ClipArea.h"

#include <algorithm>

#include "platform/canvas/Rectangle.h"
#include "platform/core/TypeRegistry.h"

namespace platform {

Rect ClipArea::OnScreen() const {
    auto corners = Rectangle::Of(Owner()).Corners();
    auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    return {left, bottom, right - left, top - bottom};
}

void RegisterClipArea(TypeRegistry& types) { AddComponent<ClipArea>(types, "Platform.ClipArea"); }

}  // namespace platform
