#pragma once

#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"

namespace platform {

enum class PointerButton { Primary, Secondary, Middle };

/// What a finger or the mouse is doing. One record accompanies a touch from its press to its end.
struct PointerEvent {
    int id = Pointer::MouseId;
    PointerButton button = PointerButton::Primary;
    Vector2 position;  ///< on the screen, in pixels
    Vector2 moved;     ///< since the last event, likewise
    Vector2 pressedAt;
    Vector2 scrolled;
    Ref<SceneObject> over;     ///< the graphic's object under it, may be none
    Ref<SceneObject> pressed;  ///< who took the press
    Ref<SceneObject> dragged;  ///< who takes the drag
    bool isDragging = false;
    bool needsDragStart = true;  ///< drags begin only after some way; OnDragPrepare() can switch it off
};

// Implemented by components that want to hear of it. A press, click, drag or scroll goes to the nearest
// active one upward from what lies under the pointer; all such components of that object are called.

struct PressHandler {
    virtual ~PressHandler() = default;
    virtual void OnPress(PointerEvent& event) = 0;
};
/// For the object that took the press, wherever the pointer is by now.
struct ReleaseHandler {
    virtual ~ReleaseHandler() = default;
    virtual void OnRelease(PointerEvent& event) = 0;
};
/// Pressed and released on it, without a drag that somebody else took.
struct ClickHandler {
    virtual ~ClickHandler() = default;
    virtual void OnPointerClick(PointerEvent& event) = 0;
};
struct DragHandler {
    virtual ~DragHandler() = default;
    /// With the press, before it is known whether it becomes a drag.
    virtual void OnDragPrepare(PointerEvent&) {}
    virtual void OnDragBegin(PointerEvent&) {}
    virtual void OnDrag(PointerEvent& event) = 0;  ///< whenever it has moved
    virtual void OnDragEnd(PointerEvent&) {}
};
struct ScrollHandler {
    virtual ~ScrollHandler() = default;
    virtual void OnScroll(PointerEvent& event) = 0;
};
/// The pointer comes over it or over something below it in the hierarchy, and leaves both. A finger that is
/// lifted leaves.
struct HoverHandler {
    virtual ~HoverHandler() = default;
    virtual void OnPointerEnter(PointerEvent&) {}
    virtual void OnPointerLeave(PointerEvent&) {}
};

// Those below go to the selected object alone.

enum class MoveDirection { Left, Right, Up, Down };

struct SelectionHandler {
    virtual ~SelectionHandler() = default;
    virtual void OnSelect() {}
    virtual void OnDeselect() {}
    /// Once per frame. True when it used the frame's keys itself: none of the following come then.
    virtual bool OnSelectedFrame() { return false; }
    /// Whether the back key is its own in this frame, for it is typed into.
    virtual bool TakesBackKey() const { return false; }
};
struct SubmitHandler {
    virtual ~SubmitHandler() = default;
    virtual void OnSubmit() = 0;
};
struct CancelHandler {
    virtual ~CancelHandler() = default;
    virtual void OnCancel() = 0;
};
struct MoveHandler {
    virtual ~MoveHandler() = default;
    virtual void OnMove(MoveDirection direction) = 0;
};

}  // namespace platform
