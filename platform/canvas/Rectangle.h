#pragma once

#include <array>
#include <optional>

#include "platform/canvas/CanvasPart.h"
#include "platform/core/Signal.h"

namespace platform {

enum class Axis { Across, Up };  ///< horizontal, vertical

/// The area of an object on a canvas, placed relative to the rectangle of its parent object. The object's
/// position is that of the pivot. If other code moves the object directly, AnchoredPosition() is adapted.
///
///     +-- parent ------------------+     Anchors are two points in the parent, as shares of its size. Each
///     |       + upper anchor       |     corner keeps its distance from its anchor when the parent's size
///     |   +---------+              |     changes. If both anchors are the same point, the size stays the
///     |   | this    |              |     same, otherwise the rectangle stretches with the parent.
///     |   +---------+              |     Lengths are in the canvas's units; x points right, y up.
///     | + lower anchor             |
///     +----------------------------+
///
/// On a mirrored screen (see Screen::IsMirrored()), left and right are exchanged for all of these values and
/// for the alignment of texts. Pictures aren't mirrored.
class Rectangle : public CanvasPart {
public:
    Rectangle() : CanvasPart(Role::Rectangle) {}
    static void Describe(TypeBuilder<Rectangle>& type);
    static Rectangle& Of(SceneObject& object);  ///< adds a Rectangle if the object has none

    Vector2 LowerAnchor() const { return lowerAnchor; }
    Vector2 UpperAnchor() const { return upperAnchor; }
    void SetAnchors(Vector2 lower, Vector2 upper);
    void SetAnchors(Vector2 both) { SetAnchors(both, both); }
    /// The point around which the object turns and scales, as a share of the rectangle's size.
    Vector2 Pivot() const { return pivot; }
    void SetPivot(Vector2 value);

    /// The distance from the anchor to the pivot. If the anchors are two different points, it is measured
    /// from LowerAnchor() + Pivot() * (UpperAnchor() - LowerAnchor()). For a pivot in the centre, this is the
    /// middle between the anchors.
    Vector2 AnchoredPosition() const { return anchoredPosition; }
    void SetAnchoredPosition(Vector2 value);
    /// The size minus the distance between the anchors. If both anchors are the same point, this is the size.
    Vector2 SizeBeyondAnchors() const { return sizeBeyondAnchors; }
    void SetSizeBeyondAnchors(Vector2 value);

    // Another way to describe the same place: the distances from the lower anchor to the lower left corner,
    // and from the upper anchor to the upper right corner
    Vector2 LowerOffset() const { return anchoredPosition - sizeBeyondAnchors * pivot; }
    Vector2 UpperOffset() const { return LowerOffset() + sizeBeyondAnchors; }
    void SetOffsets(Vector2 lower, Vector2 upper);
    /// Sets the place along one axis: moves both anchors to `anchor`, a share of the parent's size, and the
    /// two edges to the distances `lower` and `upper` from there.
    void SetOffsets(Axis axis, float anchor, float lower, float upper);
    void FillParent() { SetAnchors({0, 0}, {1, 1}), SetOffsets({}, {}); }

    bool IsMirrored() const { return isMirrored; }
    /// Whether a mirrored screen exchanges left and right for this rectangle (`ofItself`) and for those
    /// inside it (`inside`). Pass false for what has a fixed place on the device, for example beside a notch.
    void SetMirroring(bool ofItself, bool inside);

    // The size and place that result from the anchors and distances above
    Vector2 Size() { return Area().Size(); }
    void SetSize(Vector2 value);       ///< keeps the place of the pivot and the anchors
    Rect Area();                       ///< the rectangle relative to its pivot
    std::array<Vector3, 4> Corners();  ///< in the world: lower left, upper left, upper right, lower right

    /// Converts a point of the screen, in pixels, to coordinates relative to the pivot. Empty if the object's
    /// scale is 0.
    std::optional<Vector2> FromScreen(Vector2 pixel) const;
    bool ContainsScreenPoint(Vector2 pixel);

    Signal<> Resized;

    void OnCreate() override { Place(); }
    void OnMoved(SceneObject& object, Movement movement) override;

private:
    friend class Canvas;
    /// Sets whether the rectangles inside this one are mirrored. The canvas calls it for the outermost
    /// rectangle; all others take the value from their parent.
    void MirrorInside(bool value);

    Rect Between() const;  ///< the area between the anchors, in the parent's coordinates
    Vector2 PivotWith(const Rect& between) const {
        return Vector2{between.x, between.y} + between.Size() * ShownPivot() + Shown(anchoredPosition);
    }
    Vector2 Shown(Vector2 way) const { return {isMirrored ? -way.x : way.x, way.y}; }
    Vector2 ShownPivot() const { return {isMirrored ? 1 - pivot.x : pivot.x, pivot.y}; }
    void Place();
    bool TakeMirroring();
    void PlaceChildren();
    void TakePosition();

    Vector2 lowerAnchor{0.5f, 0.5f}, upperAnchor{0.5f, 0.5f}, pivot{0.5f, 0.5f};
    Vector2 anchoredPosition, sizeBeyondAnchors{100, 100};

    bool mirrorsItself = true, mirrorsInside = true;

    bool isMirrored = false, isInsideMirrored = false;
    Rect area;
    bool isPlaced = false;   ///< Place() has run at least once, so `area` is valid
    bool isPlacing = false;  ///< Place() is moving the object, so OnMoved() has to ignore it
};

}  // namespace platform
