#pragma once

#include "platform/canvas/PointerEvent.h"
#include "platform/canvas/Rectangle.h"

namespace platform {

/// Shows as much of its first child as finds room; the player drags the rest into view. Each way in which the
/// child is larger can be scrolled. Put a ClipArea beside it, and a graphic that feels touches.
class ScrollArea : public Component, public DragHandler, public ScrollHandler {
public:
    /// 0 at the upper left corner, 1 at the other end; 0 where nothing can be scrolled.
    Vector2 Position();
    void SetPosition(Vector2 value);  ///< stops what is still gliding
    /// Brings the entry into view that the object is or lies in: a page at most.
    void Reveal(const SceneObject& part);
    /// Most of a page on, seen as on the screen. False when it was at its end.
    bool Turn(Vector2 way);

    void OnDragPrepare(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

    void OnEnable() override;
    void OnDisable() override;

protected:
    Rectangle* Content();    ///< another one begins at its start, and rests
    virtual Vector2 Room();  ///< how far it can be scrolled
    /// False when it was at its end.
    virtual bool ScrollBy(Vector2 way);

private:
    void ScrollTo(Vector2 value);
    bool Follow(Vector2 way);
    void Keep() { ScrollBy({}); }
    Vector2 InUnits(const PointerEvent& event);  ///< how far the content went with the finger
    static Routine Glide(ScrollArea& area);

    Ref<Rectangle> content;
    Vector2 scrolled;  ///< in the canvas's units, from the upper left corner
    Vector2 speed;     ///< units per second
    double lastDrag = 0;
    Routine gliding;
    ScopedConnection resizes, contentResizes;
};

}  // namespace platform
