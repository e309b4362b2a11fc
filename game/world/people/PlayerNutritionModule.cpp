#include "game/world/people/PlayerNutritionModule.h"

#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {

void PlayerNutritionModule::Describe(TypeBuilder<PlayerNutritionModule>& type) {
    type.Field<&PlayerNutritionModule::value>()
        .Field<&PlayerNutritionModule::_intervalInSeconds>()
        .Field<&PlayerNutritionModule::_timeLeft>();
}

void PlayerNutritionModule::OnFrame() {
    if (value <= 0) return;
    _timeLeft -= World().Time().Delta();
    if (_timeLeft > 0) return;
    _timeLeft = _intervalInSeconds;
    --value;
}

void RegisterPlayerNutritionModule(TypeRegistry& types) {
    AddComponent<PlayerNutritionModule>(types, "Game.PlayerNutritionModule");
}

}  // namespace Game
