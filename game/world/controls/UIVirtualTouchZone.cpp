#include "game/world/controls/UIVirtualTouchZone.h"

#include <algorithm>

#include "game/world/controls/TellIfThere.h"
#include "game/world/controls/UIVirtualJoystick.h"
#include "platform/core/TypeSource.h"
#include "platform/device/Screen.h"

namespace Game {

void UIVirtualTouchZone::Describe(TypeBuilder<UIVirtualTouchZone>& type) {
    using T = UIVirtualTouchZone;
    type.Field<&T::containerRect>()
        .Field<&T::handleRect>()
        .Field<&T::dontDisableHandle>()
        .Field<&T::clampToMagnitude>()
        .Field<&T::magnitudeMultiplier>()
        .Field<&T::invertXOutputValue>()
        .Field<&T::invertYOutputValue>()
        .Field<&T::touchZoneOutputEvent>()
        .Field<&T::mouseOutputEvent>()
        .Field<&T::joystickInside>();
}

void UIVirtualTouchZone::OnStart() {
    if (!containerRect) containerRect = Find<Rectangle>();
    if (!handleRect) return;
    auto at = handleRect->AnchoredPosition();
    initHandlePosition = {at.x, at.y, 0};
    handleRect->Owner().SetActive(dontDisableHandle);
}

Vector2 UIVirtualTouchZone::PlaceOf(const PointerEvent& event) const {
    return containerRect ? containerRect->FromScreen(event.position).value_or(Vector2()) : Vector2();
}

Vector2 UIVirtualTouchZone::Inverted(Vector2 way) const {
    return {invertXOutputValue ? -way.x : way.x, invertYOutputValue ? -way.y : way.y};
}

void UIVirtualTouchZone::OnPress(PointerEvent& event) {
    Rest();  // only the newest finger is followed: end the touch of another one
    finger = event.id;
    pointerDownPosition = PlaceOf(event);
    if (handleRect) {
        handleRect->Owner().SetActive(true);
        handleRect->SetAnchoredPosition(pointerDownPosition);
    }
    if (joystickInside) joystickInside->OnPress(event);
}

/// A touch that began on a button in the zone needs some movement before it counts as a drag, because a thumb
/// always moves a little while it taps.
void UIVirtualTouchZone::OnDragPrepare(PointerEvent& event) {
    event.needsDragStart = event.pressed.Held() != &Owner();
}

void UIVirtualTouchZone::OnDrag(PointerEvent& event) {
    if (finger != event.id) return;
    currentPointerPosition = PlaceOf(event);
    if (event.id == Pointer::MouseId && !mouseOutputEvent.calls.empty()) {
        mouseOutputEvent.Run(Inverted(event.moved * (1 / Screen::Current().Size().y)));
        return;
    }
    auto pull = currentPointerPosition - pointerDownPosition;
    pull = pull * (1 / std::max(pull.Length(), 1.0f));
    touchZoneOutputEvent.Run(Inverted(pull) * magnitudeMultiplier);
    if (joystickInside) joystickInside->OnDrag(event);
}

void UIVirtualTouchZone::OnRelease(PointerEvent& event) {
    if (finger == event.id) Rest();
    if (joystickInside) joystickInside->OnRelease(event);
}

/// Ends the touch, because a control that is hidden while a finger holds it gets no OnRelease().
void UIVirtualTouchZone::OnDisable() {
    if (!Owner().IsEnding()) Rest();
}

void UIVirtualTouchZone::Rest() {
    if (!std::exchange(finger, std::nullopt)) return;
    pointerDownPosition = currentPointerPosition = {};
    TellIfThere(touchZoneOutputEvent, Vector2());
    if (!handleRect) return;
    handleRect->Owner().SetActive(dontDisableHandle);
    handleRect->SetAnchoredPosition({initHandlePosition.x, initHandlePosition.y});
}

void RegisterUIVirtualTouchZone(TypeRegistry& types) {
    AddComponent<UIVirtualTouchZone>(types, "Game.UIVirtualTouchZone");
}

}  // namespace Game
