/*
 * Slides an object along a straight line between its normal position and originPosition. The first
 * processed frame in which the effector is active works out that offset, either from the data or
 * from the edge of the canvas. After that, each frame only scales it by the progress.
 */
#include "sdk/effects/SlideEffector.h"

#include <algorithm>
#include <cmath>

#include "platform/canvas/Canvas.h"
#include "platform/scene/SceneObject.h"

namespace Veltrane::Effects {
namespace {

// Is 0 for a centred pivot. For a width of 100 and a pivot x of 1 it is 100 * 0.5 * 2 = 100. If
// the area is measured from the pivot, here from -100 to 0, the right side becomes 100: so far
// must the pivot lie beyond a line for the left side to touch it.
Vector2 PivotShift(const Rect& area, Vector2 pivot) {
    return area.Size() * (pivot - Vector2{0.5f, 0.5f}) * 2;
}

/// Returns the corner of the rectangle to which a diagonal direction points, for example the top right one.
/// For a horizontal or vertical direction, returns the middle of the side to which it points.
Vector3 CornerTowards(platform::Rectangle& rectangle, const Vector3& direction) {
    auto area = rectangle.Area();
    auto shift = PivotShift(area, rectangle.Pivot());
    return {direction.x == 0 ? 0 : (direction.x < 0 ? area.x : area.Right()) + shift.x,
            direction.y == 0 ? 0 : (direction.y < 0 ? area.y : area.Top()) + shift.y, 0};
}

/// The point of the rectangle's edge that lies in this direction from its centre.
Vector3 EdgeTowards(platform::Rectangle& rectangle, const Vector3& direction) {
    auto longest = std::max(std::abs(direction.x), std::abs(direction.y));
    if (longest == 0) return {};
    auto area = rectangle.Area();
    auto shift = PivotShift(area, rectangle.Pivot());
    auto along = [longest](float part, float from, float length) {
        // Maps the direction's part from -1..1 to 0..1 along the side. For the direction (1, 0.5),
        // x gets 1, the right edge, and y gets 0.75, three quarters of the way up.
        return from + std::clamp((part / longest + 1) / 2, 0.0f, 1.0f) * length;
    };
    return {direction.x == 0 ? 0 : along(direction.x, area.x, area.width) + shift.x,
            direction.y == 0 ? 0 : along(direction.y, area.y, area.height) + shift.y, 0};
}

}  // namespace

void SlideEffector::Recalculate() {
    // While the effector is inactive the flag stays unset, so a later frame tries again.
    if (isCalculated || !IsActive()) return;
    isCalculated = true;
    originPosition = Data().OffScreen() ? OffScreenPosition() : Data().Offset();
}

Vector3 SlideEffector::OffScreenPosition() const {
    auto own = Find<platform::Rectangle>();
    auto parent = Owner().Parent();
    auto canvas = parent ? parent->FindUpward<Canvas>() : nullptr;
    if (!own || !canvas) return originPosition;
    auto direction = Data().ReflectedDirection();
    auto& screen = canvas->Owner();
    // This must be the normal position, so the calculation has to run before the first MoveTo()
    // with an offset.
    auto rest = Owner().Position();
    auto corner = Owner().ToWorld().Apply(CornerTowards(*own, direction)) - rest;
    // For a screen edge at x = 960 and an object 100 wide with a centred pivot, this gives 960 +
    // 50 = 1010. From a rest position of 200, the offset is then 810 if the parent isn't scaled or
    // rotated.
    auto outside = screen.ToWorld().Apply(EdgeTowards(platform::Rectangle::Of(screen), direction)) + corner;
    if (direction.x == 0) outside.x = rest.x;
    if (direction.y == 0) outside.y = rest.y;
    auto toParent = parent->ToWorld().Inverse();
    // Subtracting two converted points cancels the parent's own position and leaves a pure offset.
    return toParent.Apply(outside) - toParent.Apply(rest);
}

void SlideEffector::MoveTo(float share) {
    auto& transform = Transform();
    transform.UpdatePosition(TransformationId(), originPosition * share);
}

void SlideEffector::ProcessPlayForward(float t, bool transition) {
    Recalculate();
    // Transitions and off-screen slides end at the normal position. Other slides start there and
    // move away to the offset.
    MoveTo(transition || Data().OffScreen() ? 1 - t : t);
}

void SlideEffector::ProcessPlayReversed(float t, bool transition) {
    Recalculate();
    MoveTo(transition || Data().OffScreen() ? t : 1 - t);
}

// Before the offset is calculated, originPosition is still zero, so this keeps the object at its
// normal position.
void SlideEffector::Reset() { MoveTo(1); }

void RegisterSlideEffector(TypeRegistry& types) {
    AddComponent<SlideEffector, Effector>(types, "Veltrane.Effects.SlideEffector");
}

}  // namespace Veltrane::Effects
