#include "platform/canvas/Button.h"

#include "platform/core/TypeRegistry.h"

namespace platform {

void Button::Describe(TypeBuilder<Button>& type) {
    type.Field("clicked", &Button::calls)
        .Field<&Button::isInteractable>()
        .Field<&Button::normal>()
        .Field<&Button::hovered>()
        .Field<&Button::pressed>()
        .Field<&Button::disabled>()
        .Field<&Button::fadeTime>();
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
    ShowState(0);  // however short the touch is, it is seen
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

void RegisterButton(TypeRegistry& types) { AddComponent<Button>(types, "Platform.Button"); }

}  // namespace platform
