#include "game/multiplayer/spare/UIConfirmation.h"

#include "platform/core/TypeSource.h"

namespace Game {

void UIConfirmation::Describe(TypeBuilder<UIConfirmation>& type) {
    type.Field<&UIConfirmation::_confirmButton>().Method(
        "Show", [](UIConfirmation& dialog, const std::string& message) { dialog.Show(message); });
}

void UIConfirmation::OnCreate() {
    if (*Instance) throw NotSupportedError("Instance");
    Instance = this;
}

void RegisterUIConfirmation(TypeRegistry& types) {
    AddComponent<UIConfirmation, UIBaseDialog>(types, "Game.UIConfirmation");
}

}  // namespace Game
