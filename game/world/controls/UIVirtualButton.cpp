#include "game/world/controls/UIVirtualButton.h"

#include "game/world/controls/TellIfThere.h"
#include "platform/core/TypeSource.h"

namespace Game {

void UIVirtualButton::Describe(TypeBuilder<UIVirtualButton>& type) {
    type.Field<&UIVirtualButton::buttonStateOutputEvent>().Field<&UIVirtualButton::buttonClickOutputEvent>();
}

void UIVirtualButton::Tell(bool value) {
    if (std::exchange(isHeld, value) != value) TellIfThere(buttonStateOutputEvent, value);
}

void UIVirtualButton::OnPress(PointerEvent&) { Tell(true); }
void UIVirtualButton::OnRelease(PointerEvent&) { Tell(false); }
void UIVirtualButton::OnPointerClick(PointerEvent&) { buttonClickOutputEvent.Run(); }
void UIVirtualButton::OnDisable() {
    if (!Owner().IsEnding()) Tell(false);
}

void RegisterUIVirtualButton(TypeRegistry& types) {
    AddComponent<UIVirtualButton>(types, "Game.UIVirtualButton");
}

}  // namespace Game
