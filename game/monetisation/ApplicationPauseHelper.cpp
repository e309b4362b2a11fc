#include "game/monetisation/ApplicationPauseHelper.h"

namespace Game {

void RegisterApplicationPauseHelper(TypeRegistry& types) {
    AddComponent<ApplicationPauseHelper>(types, "Game.ApplicationPauseHelper");
}

}  // namespace Game
