#include "platform/canvas/Rectangle.h"

#include <tuple>
#include <utility>

#include "platform/core/TypeRegistry.h"

namespace platform {

void Rectangle::Describe(TypeBuilder<Rectangle>& type) {
    type.Field<&Rectangle::lowerAnchor>()
        .Field<&Rectangle::upperAnchor>()
        .Field<&Rectangle::pivot>()
        .Field("position", &Rectangle::anchoredPosition)
        .Field("size", &Rectangle::sizeBeyondAnchors)
        .Field<&Rectangle::mirrorsItself>()
        .Field<&Rectangle::mirrorsInside>();
}

Rectangle& Rectangle::Of(SceneObject& object) {
    if (auto rectangle = object.Find<Rectangle>()) return *rectangle;
    auto position = object.LocalPosition();
    auto added = object.Add<Rectangle>();
    object.SetLocalPosition(position);
    return *added;
}

void Rectangle::SetAnchors(Vector2 lower, Vector2 upper) {
    lowerAnchor = lower;
    upperAnchor = upper;
    Place();
}

void Rectangle::SetPivot(Vector2 value) {
    pivot = value;
    Place();
}

void Rectangle::SetAnchoredPosition(Vector2 value) {
    anchoredPosition = value;
    Place();
}

void Rectangle::SetSizeBeyondAnchors(Vector2 value) {
    sizeBeyondAnchors = value;
    Place();
}

void Rectangle::SetOffsets(Vector2 lower, Vector2 upper) {
    sizeBeyondAnchors = upper - lower;
    anchoredPosition = lower + sizeBeyondAnchors * pivot;
    Place();
}

void Rectangle::SetOffsets(Axis axis, float anchor, float lower, float upper) {
    auto part = axis == Axis::Across ? &Vector2::x : &Vector2::y;
    auto position = lower + (upper - lower) * pivot.*part;
    if (lowerAnchor.*part == anchor && upperAnchor.*part == anchor && anchoredPosition.*part == position &&
        sizeBeyondAnchors.*part == upper - lower)
        return;
    lowerAnchor.*part = upperAnchor.*part = anchor;
    anchoredPosition.*part = position;
    sizeBeyondAnchors.*part = upper - lower;
    Place();
}

void Rectangle::SetMirroring(bool ofItself, bool inside) {
    mirrorsItself = ofItself;
    mirrorsInside = inside;
    Place();
}

void Rectangle::MirrorInside(bool value) {
    if (std::exchange(isInsideMirrored, value) != value) PlaceChildren();
}

void Rectangle::SetSize(Vector2 value) { SetSizeBeyondAnchors(value - Between().Size()); }

Rect Rectangle::Area() {
    if (!isPlaced) Place();
    return area;
}

std::array<Vector3, 4> Rectangle::Corners() {
    auto own = Area();
    auto& toWorld = Owner().ToWorld();
    return {toWorld.Apply({own.x, own.y, 0}), toWorld.Apply({own.x, own.Top(), 0}),
            toWorld.Apply({own.Right(), own.Top(), 0}), toWorld.Apply({own.Right(), own.y, 0})};
}

std::optional<Vector2> Rectangle::FromScreen(Vector2 pixel) const {
    auto& m = Owner().ToWorld().m;
    Vector2 right{m[0], m[1]}, up{m[4], m[5]}, way{pixel.x - m[12], pixel.y - m[13]};
    auto spread = right.x * up.y - right.y * up.x;
    if (spread == 0) return std::nullopt;
    return Vector2{(way.x * up.y - way.y * up.x) / spread, (right.x * way.y - right.y * way.x) / spread};
}

bool Rectangle::ContainsScreenPoint(Vector2 pixel) {
    auto own = Area();
    auto point = FromScreen(pixel);
    return point && own.Contains(*point);
}

void Rectangle::OnMoved(SceneObject& object, Movement movement) {
    if (&object == &Owner() && !isPlacing) {
        if (movement == Movement::Pose || movement == Movement::ArrivedUnmoved) TakePosition();
        if (movement == Movement::Arrived || movement == Movement::ArrivedUnmoved) Place();
    }
    if (movement == Movement::Pose) {
        ChangePlaces();
    } else {
        ChangeParts();
    }
}

Rect Rectangle::Between() const {
    auto parent = Owner().Parent();
    auto around = parent ? parent->Find<Rectangle>() : nullptr;
    if (!around) return {};
    auto outer = around->Area();
    auto lower = lowerAnchor * outer.Size(), upper = upperAnchor * outer.Size();
    if (isMirrored) std::tie(lower.x, upper.x) = std::pair(outer.width - upper.x, outer.width - lower.x);
    return {outer.x + lower.x, outer.y + lower.y, upper.x - lower.x, upper.y - lower.y};
}

/// Updates `isMirrored` and `isInsideMirrored` from the parent rectangle. Returns true if one of them has
/// changed.
bool Rectangle::TakeMirroring() {
    auto parent = Owner().Parent();
    auto around = parent ? parent->Find<Rectangle>() : nullptr;
    if (!around) return false;  // for the outermost rectangle, the canvas calls MirrorInside()
    auto isAround = around->isInsideMirrored;
    auto hasChanged =
        isMirrored != (isAround && mirrorsItself) || isInsideMirrored != (isAround && mirrorsInside);
    isMirrored = isAround && mirrorsItself;
    isInsideMirrored = isAround && mirrorsInside;
    return hasChanged;
}

void Rectangle::Place() {
    auto isOtherWay = TakeMirroring();
    auto between = Between();
    isPlaced = true;
    isPlacing = true;
    auto position = PivotWith(between);
    Owner().SetLocalPosition({position.x, position.y, Owner().LocalPosition().z});
    isPlacing = false;

    auto size = between.Size() + sizeBeyondAnchors;
    auto held = size * ShownPivot();
    auto before = std::exchange(area, {-held.x, -held.y, size.x, size.y});
    if (area == before && !isOtherWay) return;
    ChangePlaces();
    PlaceChildren();
    if (!(area.Size() == before.Size())) Resized.Raise();
}

void Rectangle::PlaceChildren() {
    // By index, because handlers of Resized may add or remove children
    for (size_t i = 0; i < Owner().Children().size(); ++i) {
        if (auto child = Owner().Children()[i]->Find<Rectangle>()) child->Place();
    }
}

/// Called when other code has moved the object: adapts the anchored position.
void Rectangle::TakePosition() {
    auto between = Between();
    auto& taken = Owner().LocalPosition();
    auto expected = PivotWith(between);
    if (taken.x == expected.x && taken.y == expected.y) return;
    anchoredPosition = anchoredPosition + Shown({taken.x - expected.x, taken.y - expected.y});
}

void RegisterRectangle(TypeRegistry& types) { AddComponent<Rectangle>(types, "Platform.Rectangle"); }

}  // namespace platform
