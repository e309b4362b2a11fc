#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterGameManager, RegisterMissionController, RegisterResultsWindow, RegisterTriggerGame,
    RegisterTriggerEvent, RegisterTriggerReset, RegisterTriggerSave;

void RegisterMissionsTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterGameManager, RegisterMissionController, RegisterResultsWindow, RegisterTriggerGame,
              RegisterTriggerEvent, RegisterTriggerReset, RegisterTriggerSave});
}

}  // namespace Game
