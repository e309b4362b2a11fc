#include "game/multiplayer/spare/UIClickable.h"

#include "platform/core/TypeSource.h"

void TolvarinStudio::UIUtils::UIClickable::Describe(platform::TypeBuilder<UIClickable>& type) {
    type.Field<&UIClickable::interactable>();
}

namespace Game {

void RegisterUIClickable(TypeRegistry& types) {
    AddComponent<UIClickable>(types, "Game.UIClickable");
    AddComponent<TolvarinStudio::UIUtils::UIClickable>(types, "TolvarinStudio.UIUtils.UIClickable");
}

}  // namespace Game
