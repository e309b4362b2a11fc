#pragma once

#include "platform/canvas/PointerEvent.h"
#include "platform/canvas/Rectangle.h"

namespace platform {

/// Lets the player scroll the first child of its object, in each direction in which the child is larger than
/// this object. Add a ClipArea to the same object, to hide the rest of the child, and a Graphic that feels
/// touches, so that a drag can also begin where the child is empty.
class ScrollArea : public Component, public DragHandler, public ScrollHandler {
public:
    /// How far the content is scrolled: from 0 at the upper left corner to 1 at the opposite end. 0 in a
    /// direction that can't be scrolled.
    Vector2 Position();
    void SetPosition(Vector2 value);  ///< also stops the gliding after a drag
    /// Scrolls towards the list entry that contains this object, by one page at most.
    void Reveal(const SceneObject& part);
    /// Scrolls one page in a direction of the screen, for example {0, -1} for down. Returns false if the area
    /// was already at that end.
    bool Turn(Vector2 way);

    void OnDragPrepare(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

    void OnEnable() override;
    void OnDisable() override;

protected:
    Rectangle* Content();    ///< the first child, or null; a new first child starts unscrolled
    virtual Vector2 Room();  ///< how far the content can be scrolled, in units
    /// Scrolls by `way`, in units. Positive values scroll downwards and to the right, or to the left if the
    /// area is mirrored. Returns false if the area was already at that end.
    virtual bool ScrollBy(Vector2 way);

private:
    void ScrollTo(Vector2 value);
    bool Follow(Vector2 way);
    void Keep() { ScrollBy({}); }
    Vector2 InUnits(const PointerEvent& event);  ///< how many units the pointer's last movement scrolls
    static Routine Glide(ScrollArea& area);

    Ref<Rectangle> content;
    Vector2 scrolled;     ///< in the canvas's units, from the upper left corner
    Vector2 speed;        ///< of a drag and of the gliding after it, in units per second
    double lastDrag = 0;  ///< time of the last OnDrag(), in seconds
    Routine gliding;
    ScopedConnection resizes, contentResizes;
};

}  // namespace platform
