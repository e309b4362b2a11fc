#include "game/world/controls/UIVirtualButton.h"

#include "game/world/controls/TellIfThere.h"
#include "platform/core/TypeSource.h"

namespace Game {

void UIVirtualButton::Describe(TypeBuilder<UIVirtualButton>& type) {
    type.Field<&UIVirtualButton::buttonStateOutputEvent>().Field<&UIVirtualButton::buttonClickOutputEvent>();
}

void UIVirtualButton::Take(int who) {
    if (holder.Take(who)) TellIfThere(buttonStateOutputEvent, true);
}

void UIVirtualButton::Rest() {
    if (holder.LetGo()) TellIfThere(buttonStateOutputEvent, false);
}

void UIVirtualButton::Hold(bool value) {
    if (value) Take(Holder::Keyboard);
    if (!value && holder.Is(Holder::Keyboard)) Rest();
}

void UIVirtualButton::OnPress(PointerEvent& event) { Take(event.id); }
void UIVirtualButton::OnRelease(PointerEvent& event) {
    if (holder.Is(event.id)) Rest();
}
void UIVirtualButton::OnPointerClick(PointerEvent&) { buttonClickOutputEvent.Run(); }
void UIVirtualButton::OnDisable() {
    if (!Owner().IsEnding()) Rest();
}

void RegisterUIVirtualButton(TypeRegistry& types) {
    AddComponent<UIVirtualButton>(types, "Game.UIVirtualButton");
}

}  // namespace Game
