/*
 * Turns pointer events and settings into a visible state. The handlers only set flags and then
 * call ShowState(), which derives the state anew from the flags and Reacts(), and Show() passes it
 * on to the graphic as a tint. No state is stored, so whatever affects CurrentState() must be
 * followed by ShowState().
 */
#include "platform/canvas/Control.h"

#include "platform/canvas/Image.h"
#include "platform/core/TypeRegistry.h"

namespace platform {

void Control::Describe(TypeBuilder<Control>& type) {
    type.Field<&Control::isInteractable>()
        .Field<&Control::normal>()
        .Field<&Control::hovered>()
        .Field<&Control::pressed>()
        .Field<&Control::disabled>()
        .Field<&Control::fadeTime>()
        .Field<&Control::pressedPicture>()
        .Method("SetInteractable", &Control::SetInteractable);
}

bool Control::Reacts() const { return IsActive() && isInteractable && ElementGroup::LetsReact(Owner()); }

void Control::SetInteractable(bool value) {
    if (isInteractable == value) return;
    isInteractable = value;
    ShowState(fadeTime);
}

void Control::OnPress(PointerEvent& event) {
    // Other buttons leave the flag alone, so they never show the pressed state.
    if (event.button != PointerButton::Primary) return;
    isPressed = true;
    ShowState(0);  // without fading, so that even a short tap is visible
}

void Control::OnRelease(PointerEvent&) {
    isPressed = false;
    ShowState(fadeTime);
}

void Control::OnPointerEnter(PointerEvent&) {
    isHovered = true;
    ShowState(fadeTime);
}

void Control::OnPointerLeave(PointerEvent&) {
    isHovered = false;
    ShowState(fadeTime);
}

void Control::OnEnable() {
    // Starts from a clean state, because a press or hover from before may have ended while the
    // control was disabled.
    isPressed = isHovered = false;
    ShowState(0);
}

Control::State Control::CurrentState() const {
    // The order matters: Disabled wins over the pointer. A held control shows Normal while the
    // pointer is outside, and Pressed again when it returns, because isPressed lasts until
    // OnRelease().
    return !Reacts()                ? State::Disabled
           : isPressed && isHovered ? State::Pressed
           : isHovered              ? State::Hovered
                                    : State::Normal;
}

void Control::Show(State state, float seconds) {
    auto graphic = Find<Graphic>();
    if (!graphic) return;
    if (auto image = dynamic_cast<Image*>(graphic))
        image->SetStandIn(state == State::Pressed ? pressedPicture : nullptr);
    graphic->FadeTint(state == State::Disabled  ? disabled
                      : state == State::Pressed ? pressed
                      : state == State::Hovered ? hovered
                                                : normal,
                      seconds);
}

void RegisterControl(TypeRegistry& types) { AddComponent<Control>(types, "Platform.Control"); }

}  // namespace platform
