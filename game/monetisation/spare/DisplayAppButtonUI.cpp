#include "game/monetisation/spare/DisplayAppButtonUI.h"

#include "game/monetisation/DisplayAppController.h"
#include "platform/canvas/Button.h"
#include "platform/scene/SceneObject.h"

namespace Game {

void DisplayAppButtonUI::Describe(TypeBuilder<DisplayAppButtonUI>& type) {
    type.Field<&DisplayAppButtonUI::crossPromoType>();
}

void DisplayAppButtonUI::OnStart() {
    auto button = Find<Button>();
    if (!button) return;
    button->Clicked.Add(this, [this] {
        auto type = DisplayAppTypeIDs::Instance().Find(crossPromoType);
        DisplayAppController::DisplayAppPage(type.value_or(DisplayAppEnumType::NONE), "gameplay");
    });
}

void RegisterDisplayAppButtonUI(TypeRegistry& types) {
    AddComponent<DisplayAppButtonUI>(types, "Game.DisplayAppButtonUI");
}

}  // namespace Game
