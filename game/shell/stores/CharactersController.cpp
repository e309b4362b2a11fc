#include "game/shell/stores/CharactersController.h"

#include "platform/core/TypeSource.h"

namespace Game {

void CharactersController::CharactersParameters::Describe(TypeBuilder<CharactersParameters>& type) {
    type.Field<&CharactersParameters::id>()
        .Field<&CharactersParameters::name>()
        .Field<&CharactersParameters::powerBonus>()
        .Field<&CharactersParameters::healthBonus>()
        .Field<&CharactersParameters::earningsBonus>()
        .Field<&CharactersParameters::speedBonus>();
}

void CharactersController::Describe(TypeBuilder<CharactersController>& type) {
    type.Field<&CharactersController::charactersParameters>();
}

const CharactersController::CharactersParameters* CharactersController::GetCharacterParameters(
    int32_t index) const {
    auto isThere = index >= 0 && static_cast<size_t>(index) < charactersParameters.size();
    return isThere ? &charactersParameters[static_cast<size_t>(index)] : nullptr;
}

void RegisterCharactersController(TypeRegistry& types) {
    AddComponent<CharactersController>(types, "Game.CharactersController");
}

}  // namespace Game
