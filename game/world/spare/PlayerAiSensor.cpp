#include "game/world/spare/PlayerAiSensor.h"

#include "game/world/bots/PlayerAI.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "platform/animation/Animator.h"

namespace Game {

void PlayerAiSensor::Describe(TypeBuilder<PlayerAiSensor>& type) {
    type.Field<&PlayerAiSensor::playerAnimator>()
        .Field<&PlayerAiSensor::playerAi>()
        .Field<&PlayerAiSensor::currentPlayer>();
}

void PlayerAiSensor::OnInside(Collider& other) {
    if (!playerAi || !playerAi->isSetAsAi || playerAi->HasHandsUp) return;
    auto& object = other.Owner();
    if (object.Tag() != "Player") return;
    auto person = object.Find<PlayerAI>();
    auto inventory = object.Find<PlayerInventoryModule>();
    if (person && !person->isSetAsAi && inventory && !inventory->inCar()) currentPlayer = &object;
}

void RegisterPlayerAiSensor(TypeRegistry& types) {
    AddComponent<PlayerAiSensor>(types, "Game.PlayerAiSensor");
}

}  // namespace Game
