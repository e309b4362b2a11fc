/*
 * Runs the calls set in the scene on a click, then passes the click on to the base button.
 */
#include "game/world/spare/UIButton.h"

#include "platform/core/TypeSource.h"

namespace Game {

void UIButton::Describe(TypeBuilder<UIButton>& type) { type.Field<&UIButton::OnClickedEvent>(); }

void UIButton::OnClick() {
    OnClickedEvent.Run();
    Button::OnClick();
}

void RegisterUIButton(TypeRegistry& types) {
    AddComponent<UIButton, Veltrane::UI::Button>(types, "Game.UIButton");
}

}  // namespace Game
