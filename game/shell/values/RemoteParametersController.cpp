#include "game/shell/values/RemoteParametersController.h"

namespace Game {

void RegisterRemoteParametersController(TypeRegistry& types) {
    AddComponent<RemoteParametersController>(types, "Game.RemoteParametersController");
}

}  // namespace Game
