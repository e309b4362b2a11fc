#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterPlayerAI, RegisterCombatZone;

void RegisterBotsTypes(TypeRegistry& types) {
    AddTypes(types, "Game", {RegisterPlayerAI, RegisterCombatZone});
}

}  // namespace Game
