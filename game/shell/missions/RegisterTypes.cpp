#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterGameManager, RegisterMissionController, RegisterResultsWindow;

void RegisterMissionsTypes(TypeRegistry& types) {
    AddTypes(types, "Game", {RegisterGameManager, RegisterMissionController, RegisterResultsWindow});
}

}  // namespace Game
