#include "game/shell/missions/MissionController.h"

namespace Game {

void RegisterMissionController(TypeRegistry& types) {
    AddComponent<MissionController>(types, "Game.MissionController");
}

}  // namespace Game
