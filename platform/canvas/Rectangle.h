#pragma once

#include <array>
#include <optional>

#include "platform/canvas/CanvasPart.h"
#include "platform/core/Signal.h"

namespace platform {

enum class Axis { Across, Up };

/// A flat area, placed within the rectangle of the object above it. The object's own position is the pivot;
/// it always agrees with the anchors, whichever of the two was set last.
///
///     +-- parent ------------------+     Anchors are two points in the parent, as shares of its size. Each
///     |       + upper anchor       |     corner keeps its distance from its anchor when the parent changes
///     |   +---------+              |     size: anchors in one point keep the size, anchors apart stretch.
///     |   | this    |              |
///     |   +---------+              |     Lengths are in the canvas's units, from left and from below.
///     | + lower anchor             |
///     +----------------------------+
///
/// On a mirrored screen left and right are exchanged in all of that, and where texts begin; pictures stay.
class Rectangle : public CanvasPart {
public:
    Rectangle() : CanvasPart(Role::Rectangle) {}
    static void Describe(TypeBuilder<Rectangle>& type);
    static Rectangle& Of(SceneObject& object);  ///< given to it when it has none

    Vector2 LowerAnchor() const { return lowerAnchor; }
    Vector2 UpperAnchor() const { return upperAnchor; }
    void SetAnchors(Vector2 lower, Vector2 upper);
    void SetAnchors(Vector2 both) { SetAnchors(both, both); }
    Vector2 Pivot() const { return pivot; }  ///< as a share of its size: where it is held, turned and scaled
    void SetPivot(Vector2 value);

    /// From the pivot's share of the way between the anchors to the pivot.
    Vector2 AnchoredPosition() const { return anchoredPosition; }
    void SetAnchoredPosition(Vector2 value);
    /// How much larger it is than the way between its anchors: with anchors in one point, its size.
    Vector2 SizeBeyondAnchors() const { return sizeBeyondAnchors; }
    void SetSizeBeyondAnchors(Vector2 value);

    // The same told by its corners: from the lower anchor to the lower left one, from the upper to the upper
    // right
    Vector2 LowerOffset() const { return anchoredPosition - sizeBeyondAnchors * pivot; }
    Vector2 UpperOffset() const { return LowerOffset() + sizeBeyondAnchors; }
    void SetOffsets(Vector2 lower, Vector2 upper);
    /// Its corners along one axis, each as seen from its anchor.
    void SetOffsets(Axis axis, float anchor, float lower, float upper);
    void FillParent() { SetAnchors({0, 0}, {1, 1}), SetOffsets({}, {}); }

    bool IsMirrored() const { return isMirrored; }
    /// Whether it changes sides on a mirrored screen, and what lies in it. What belongs to the display, such
    /// as a notch, or to a hand stays where it is.
    void SetMirroring(bool ofItself, bool inside);

    // Where that leads
    Vector2 Size() { return Area().Size(); }
    void SetSize(Vector2 value);       ///< the pivot and the anchors stay
    Rect Area();                       ///< seen from the pivot
    std::array<Vector3, 4> Corners();  ///< in the world: lower left, upper left, upper right, lower right

    /// A point of the screen, in pixels, as seen from the pivot. None when it is scaled to nothing.
    std::optional<Vector2> FromScreen(Vector2 pixel) const;
    bool ContainsScreenPoint(Vector2 pixel);

    Signal<> Resized;

    void OnCreate() override { Place(); }
    void OnMoved(SceneObject& object, Movement movement) override;

private:
    friend class Canvas;
    void MirrorInside(bool value);  ///< of the outermost

    Rect Between() const;  ///< the anchors, in the parent's coordinates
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
    bool isPlaced = false;   ///< the area and the object's position follow from the above
    bool isPlacing = false;  ///< its own change of the object's position is on the way
};

}  // namespace platform
