#include "platform/canvas/Button.h"

namespace platform {

void Button::Describe(TypeBuilder<Button>& type) {
    type.Field("clicked", &Button::calls)
        .Field("isInteractable", &Button::isInteractable)
        .Field("normal", &Button::normal)
        .Field("hovered", &Button::hovered)
        .Field("pressed", &Button::pressed)
        .Field("disabled", &Button::disabled)
        .Field("fadeTime", &Button::fadeTime);
}

bool Button::Reacts() const { return IsActive() && isInteractable && ElementGroup::LetsReact(Owner()); }

void Button::SetInteractable(bool value) {
    if (isInteractable == value) return;
    isInteractable = value;
    ShowState(fadeTime);
}

void Button::Click() {
    if (!Reacts()) return;
    calls.Run();
    Clicked.Raise();
}

void Button::OnPress(PointerEvent& event) {
    if (event.button != PointerButton::Primary) return;
    isPressed = true;
    ShowState(fadeTime);
}

void Button::OnRelease(PointerEvent&) {
    isPressed = false;
    ShowState(fadeTime);
}

void Button::OnPointerClick(PointerEvent& event) {
    if (event.button == PointerButton::Primary) Click();
}

void Button::OnPointerEnter(PointerEvent&) {
    isHovered = true;
    ShowState(fadeTime);
}

void Button::OnPointerLeave(PointerEvent&) {
    isHovered = false;
    ShowState(fadeTime);
}

void Button::OnSubmit() { Click(); }

void Button::OnEnable() {
    isPressed = isHovered = false;
    ShowState(0);
}

void Button::ShowState(float seconds) {
    auto graphic = Find<Graphic>();
    if (!graphic) return;
    graphic->FadeTint(!Reacts()                ? disabled
                      : isPressed && isHovered ? pressed
                      : isHovered              ? hovered
                                               : normal,
                      seconds);
}

}  // namespace platform
