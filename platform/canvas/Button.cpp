#include "platform/canvas/Button.h"

#include "platform/core/TypeRegistry.h"

namespace platform {

void Button::Describe(TypeBuilder<Button>& type) { type.Field("clicked", &Button::calls); }

void Button::Click() {
    if (!Reacts()) return;
    calls.Run();
    Clicked.Raise();
    AnyClicked.Raise();
}

void Button::OnPointerClick(PointerEvent& event) {
    if (event.button == PointerButton::Primary) Click();
}

void RegisterButton(TypeRegistry& types) { AddComponent<Button, Control>(types, "Platform.Button"); }

}  // namespace platform
