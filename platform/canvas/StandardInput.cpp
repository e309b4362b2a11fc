#include "platform/canvas/StandardInput.h"

#include <algorithm>

#include "platform/canvas/Canvas.h"
#include "platform/canvas/ElementGroup.h"
#include "platform/canvas/Graphic.h"
#include "platform/core/TypeRegistry.h"
#include "platform/device/Screen.h"

// The calls that a touch leads to:
//
//     It enters an object.     OnPointerEnter on this object and all objects above it.
//     It is pressed.           OnPress and OnDragPrepare, each on the nearest object upwards that handles it.
//     It moves.                OnDragBegin when it has moved far enough, then OnDrag. If these calls go
//                              to another object than OnPress, the pressed object gets OnRelease now,
//                              and no click.
//     The pressed object is    OnRelease, and OnDragEnd if it was dragging. There is no click, and the touch
//     disabled by a group.     does nothing more.
//     It is released.          OnRelease, then OnPointerClick if it is still over the same object, then
//                              OnDragEnd if it was dragging.
//     It leaves an object.     OnPointerLeave

namespace platform {
namespace {

template <class Handler, class Result, class... Args, class... Given>
void NotifyIfThere(const Ref<SceneObject>& object, Result (Handler::*call)(Args...), Given&&... args) {
    if (object) EventSystem::Notify(*object, call, args...);
}

void WorkKeys(EventSystem& events) {
    auto selected = events.Selected();
    if (!selected) return;
    for (auto handler : selected->FindAll<SelectionHandler>()) {
        if (dynamic_cast<Component*>(handler)->IsActive() && handler->OnSelectedFrame()) return;
    }
    if (EventSystem::keyHolds.Any()) return;
    auto keys = Input::Current().KeyEvents();
    for (auto& event : keys) {
        Ref<SceneObject> target = events.Selected();
        switch (event.key) {
            case Key::Left:
                NotifyIfThere(target, &MoveHandler::OnMove, MoveDirection::Left);
                break;
            case Key::Right:
                NotifyIfThere(target, &MoveHandler::OnMove, MoveDirection::Right);
                break;
            case Key::Up:
                NotifyIfThere(target, &MoveHandler::OnMove, MoveDirection::Up);
                break;
            case Key::Down:
                NotifyIfThere(target, &MoveHandler::OnMove, MoveDirection::Down);
                break;
            case Key::Enter:
                if (!event.isRepeat) NotifyIfThere(target, &SubmitHandler::OnSubmit);
                break;
            case Key::Back:
                if (!event.isRepeat) NotifyIfThere(target, &CancelHandler::OnCancel);
                break;
            default:
                break;
        }
    }
}

}  // namespace

void StandardInput::Work(EventSystem& events) {
    auto pointers = Input::Current().Pointers();  // a copy, because handlers may change the input
    WorkMouse();
    for (auto& pointer : pointers) {
        // While the mouse turns the camera, it is invisible and can't press anything.
        auto isUnseen = pointer.id == Pointer::MouseId && Input::Current().holdsMouse;
        if (!isUnseen || pointer.phase != Pointer::Phase::Began) WorkPointer(events, pointer);
    }
    WorkKeys(events);
}

void StandardInput::LetGo(EventSystem&) {
    for (auto& touch : std::exchange(touches, {})) {
        touch->Release(false);
        touch->Hover(nullptr);
    }
}

bool StandardInput::IsPointerOver() const {
    return std::ranges::any_of(touches, [](auto& touch) { return bool(touch->event.over); });
}

StandardInput::TouchHandle StandardInput::TouchOf(int id, Vector2 position) {
    auto known = std::ranges::find(touches, id, [](auto& touch) { return touch->event.id; });
    if (known != touches.end()) return *known;
    auto touch = std::make_shared<Touch>();
    touch->event.id = id;
    touch->event.position = position;
    touches.push_back(touch);
    return touch;
}

/// Handles the mouse while its button is up. While the button is down, Input::Pointers() contains the mouse.
void StandardInput::WorkMouse() {
    auto& input = Input::Current();
    auto position = input.MousePosition();
    if (position == Vector2{}) return;  // there is no mouse, or it has never moved
    auto mouse = TouchOf(Pointer::MouseId, position);
    if (mouse->isDown) return;
    mouse->MoveTo(position);
    mouse->event.scrolled = input.Scrolled();
    if (mouse->event.scrolled == Vector2{}) return;
    Ref<SceneObject> target = EventSystem::HandlerOf<ScrollHandler>(mouse->event.over);
    NotifyIfThere(target, &ScrollHandler::OnScroll, mouse->event);
}

void StandardInput::WorkPointer(EventSystem& events, const Pointer& pointer) {
    auto touch = TouchOf(pointer.id, pointer.position);
    touch->MoveTo(pointer.position);
    if (pointer.phase == Pointer::Phase::Began) {
        touch->Press(events);
    } else {
        touch->Drag(events);
    }
    if (pointer.phase != Pointer::Phase::Ended && pointer.phase != Pointer::Phase::Cancelled) return;
    touch->Release(pointer.phase == Pointer::Phase::Ended);
    if (pointer.id == Pointer::MouseId) return;
    touch->Hover(nullptr);
    std::erase(touches, touch);
}

void StandardInput::Touch::MoveTo(Vector2 position) {
    event.moved = position - event.position;
    event.position = position;
    auto& canvases = Canvases::Current();
    if (event.moved == Vector2{} && seen == canvases.ChangeCount()) return;
    auto graphic = canvases.TouchedAt(position);
    seen = canvases.ChangeCount();
    Hover(graphic ? &graphic->Owner() : nullptr);
}

void StandardInput::Touch::Hover(SceneObject* object) {
    if (event.over.Held() == object) return;
    event.over = object;
    auto before = std::exchange(hovered, {});
    for (auto above = object; above; above = above->Parent()) hovered.push_back(above);
    auto now = hovered;
    auto has = [](auto& list, auto& wanted) {
        return std::ranges::any_of(list, [&](auto& each) { return each.Held() == wanted.Held(); });
    };
    for (auto& left : before) {
        if (!has(now, left)) NotifyIfThere(left, &HoverHandler::OnPointerLeave, event);
    }
    for (auto& entered : now) {
        if (!has(before, entered)) NotifyIfThere(entered, &HoverHandler::OnPointerEnter, event);
    }
}

void StandardInput::Touch::Press(EventSystem& events) {
    Release(false);  // in case the end of the last touch was missed
    SceneObject* over = event.over;
    if (EventSystem::HandlerOf<SelectionHandler>(over) != events.Selected()) events.Select(nullptr);

    isDown = true;
    event.pressedAt = event.position;
    event.needsDragStart = true;
    clickable = EventSystem::HandlerOf<ClickHandler>(over);
    event.pressed = EventSystem::HandlerOf<PressHandler>(over);
    if (!event.pressed) event.pressed = clickable;
    event.dragged = EventSystem::HandlerOf<DragHandler>(over);
    NotifyIfThere(event.pressed, &PressHandler::OnPress, event);
    if (isDown) NotifyIfThere(event.dragged, &DragHandler::OnDragPrepare, event);
}

void StandardInput::Touch::Drag(const EventSystem& events) {
    if (event.pressed && !ElementGroup::LetsReact(*event.pressed)) return Release(false);
    if (!isDown || !event.dragged || event.moved == Vector2{}) return;
    if (!event.isDragging) {
        constexpr float UsualDots = 160;  // dots per inch for which EventSystem::dragStart is given
        auto start = event.needsDragStart ? events.dragStart * Screen::Current().dotsPerInch / UsualDots : 0;
        if ((event.position - event.pressedAt).Length() < start) return;
        event.isDragging = true;
        NotifyIfThere(event.dragged, &DragHandler::OnDragBegin, event);
        if (event.pressed.Held() != event.dragged.Held()) {
            clickable = nullptr;
            NotifyIfThere(std::exchange(event.pressed, nullptr), &ReleaseHandler::OnRelease, event);
        }
    }
    if (isDown) NotifyIfThere(event.dragged, &DragHandler::OnDrag, event);
}

void StandardInput::Touch::Release(bool mayClick) {
    if (!std::exchange(isDown, false)) return;
    NotifyIfThere(event.pressed, &ReleaseHandler::OnRelease, event);
    if (mayClick && clickable && EventSystem::HandlerOf<ClickHandler>(event.over) == clickable.Get()) {
        NotifyIfThere(clickable, &ClickHandler::OnPointerClick, event);
    }
    if (event.isDragging) NotifyIfThere(event.dragged, &DragHandler::OnDragEnd, event);
    event.isDragging = false;
    event.pressed = event.dragged = clickable = nullptr;
}

void RegisterStandardInput(TypeRegistry& types) {
    AddComponent<StandardInput, InputModule>(types, "Platform.StandardInput");
}

}  // namespace platform
