#include "game/world/people/PlayerInputState.h"

#include "platform/core/TypeSource.h"

namespace Game {

void RegisterPlayerInputState(TypeRegistry& types) {
    AddComponent<PlayerInputState>(types, "Game.PlayerInputState");
}

}  // namespace Game
