#include "game/multiplayer/spare/CustomInterestManagement.h"

#include "platform/core/TypeSource.h"

namespace Game {

void RegisterCustomInterestManagement(TypeRegistry& types) {
    AddComponent<CustomInterestManagement>(types, "Game.CustomInterestManagement");
}

}  // namespace Game
