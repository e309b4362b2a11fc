/*
 * Turns the rectangle of an object into the clip for what lies inside it, by intersecting its
 * bounding box on the screen with the clip from outside.
 */
#include "platform/canvas/ClipArea.h"

#include <algorithm>

#include "platform/canvas/Rectangle.h"
#include "platform/core/TypeRegistry.h"

namespace platform {

namespace {

// The limit of 0 gives an empty area instead of a negative size when the two don't meet: 0 to 10
// and 20 to 30 give left 20 and width max(0, 10 - 20) = 0.
Rect Overlap(const Rect& a, const Rect& b) {
    auto left = std::max(a.x, b.x), bottom = std::max(a.y, b.y);
    return {left, bottom, std::max(0.0f, std::min(a.Right(), b.Right()) - left),
            std::max(0.0f, std::min(a.Top(), b.Top()) - bottom)};
}

}  // namespace

void ClipArea::Describe(TypeBuilder<ClipArea>& type) { type.Field<&ClipArea::radius>(); }

CanvasClip ClipArea::Within(const CanvasClip& outer) const {
    auto corners = Rectangle::Of(Owner()).Corners();
    auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    Rect own{left, bottom, right - left, top - bottom};
    if (radius <= 0) return {Overlap(outer.area, own), outer.round, outer.radius};
    // Pixels per unit, measured along the side between corners 0 and 1: a height of 50 units that
    // spans 100 pixels gives 2, so a radius of 8 becomes 16.
    auto scale = (corners[1] - corners[0]).Length() / std::max(Rectangle::Of(Owner()).Size().y, 1.0f);
    return {Overlap(outer.area, own), own, std::min({radius * scale, own.width / 2, own.height / 2})};
}

void RegisterClipArea(TypeRegistry& types) { AddComponent<ClipArea>(types, "Platform.ClipArea"); }

}  // namespace platform
