#pragma once

#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"

namespace platform {

enum class PointerButton { Primary, Secondary, Middle };

/// The state of one finger or of the mouse. The same object is passed to all handlers of a touch, from the
/// press to the release.
struct PointerEvent {
    int id = Pointer::MouseId;
    PointerButton button = PointerButton::Primary;
    Vector2 position;  ///< in pixels from the lower left corner of the screen
    Vector2 moved;     ///< change of the position since the last update, in pixels
    Vector2 pressedAt;
    Vector2 scrolled;       ///< by the wheel, in notches; y is above 0 when it is turned away from the player
    Ref<SceneObject> over;  ///< the object of the graphic under the pointer, or null
    Ref<SceneObject> pressed;  ///< the object that was pressed; null after its release
    /// The object that receives the drag. Set it to null in OnDragPrepare() to decline the drag.
    Ref<SceneObject> dragged;
    bool isDragging = false;
    /// A drag begins only after the pointer has moved by EventSystem::dragStart. Set this to false in
    /// OnDragPrepare() to begin at the first movement.
    bool needsDragStart = true;
};

// Interfaces for components that react to the pointer. A press, click, drag or scroll goes to one object.
// The search begins at the object under the pointer and goes up the hierarchy, to the first object with an
// active component that implements the interface. All such components of that object are called.

struct PressHandler {
    virtual ~PressHandler() = default;
    virtual void OnPress(PointerEvent& event) = 0;
};
/// Called on the object that was pressed, wherever the pointer is now. Also called when the touch is
/// cancelled or becomes a drag of another object.
struct ReleaseHandler {
    virtual ~ReleaseHandler() = default;
    virtual void OnRelease(PointerEvent& event) = 0;
};
/// Called after a press and a release on the same object, unless the touch became a drag of another object.
struct ClickHandler {
    virtual ~ClickHandler() = default;
    virtual void OnPointerClick(PointerEvent& event) = 0;
};
struct DragHandler {
    virtual ~DragHandler() = default;
    /// Called right after the press, before it is known whether it becomes a drag.
    virtual void OnDragPrepare(PointerEvent&) {}
    virtual void OnDragBegin(PointerEvent&) {}
    virtual void OnDrag(PointerEvent& event) = 0;  ///< called each time the pointer has moved
    virtual void OnDragEnd(PointerEvent&) {}
};
struct ScrollHandler {
    virtual ~ScrollHandler() = default;
    virtual void OnScroll(PointerEvent& event) = 0;
};
/// Called when the pointer enters or leaves the object. Objects below it in the hierarchy count as parts of
/// it. A finger also leaves when it is lifted.
struct HoverHandler {
    virtual ~HoverHandler() = default;
    virtual void OnPointerEnter(PointerEvent&) {}
    virtual void OnPointerLeave(PointerEvent&) {}
};

// Interfaces for components that react to the keyboard. Only the selected object receives these calls, see
// EventSystem::Select().

enum class MoveDirection { Left, Right, Up, Down };

struct SelectionHandler {
    virtual ~SelectionHandler() = default;
    virtual void OnSelect() {}
    virtual void OnDeselect() {}
    /// Called once per frame. Return true if the component has handled the frame's keys itself: then
    /// OnSubmit(), OnCancel() and OnMove() aren't called.
    virtual bool OnSelectedFrame() { return false; }
    /// True while the player types into the component, also in the frame in which a key has ended the typing.
    /// That frame's keys belong to the text: other code must not react to Enter or the back key, for example.
    virtual bool IsTypedInto() const { return false; }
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
