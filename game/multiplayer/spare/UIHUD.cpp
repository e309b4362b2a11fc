#include "game/multiplayer/spare/UIHUD.h"

#include "platform/core/TypeSource.h"

namespace Game {

void UIInteraction::Describe(TypeBuilder<UIInteraction>& type) {
    type.Field<&UIInteraction::_content>().Field<&UIInteraction::_interactionText>();
}

void UIHUD::Describe(TypeBuilder<UIHUD>& type) {
    type.Field<&UIHUD::_nutritionSlider>()
        .Field<&UIHUD::_nutritionText>()
        .Field<&UIHUD::_healthSlider>()
        .Field<&UIHUD::_healthText>();
}

void UIInGame::Describe(TypeBuilder<UIInGame>& type) { type.Field<&UIInGame::_content>(); }

void RegisterUIHUD(TypeRegistry& types) {
    AddComponent<UIInteraction>(types, "Game.UIInteraction");
    AddComponent<UIHUD>(types, "Game.UIHUD");
    AddComponent<UIInGame>(types, "Game.UIInGame");
}

}  // namespace Game
