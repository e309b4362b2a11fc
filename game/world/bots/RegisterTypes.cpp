#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterPlayerAI, RegisterCombatZone, RegisterAIWaypointSystem, RegisterCarAI, RegisterAISensor,
    RegisterCarHorn, RegisterTrafficRoads, RegisterTrafficCar, RegisterTrafficController;

void RegisterBotsTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterPlayerAI, RegisterCombatZone, RegisterAIWaypointSystem, RegisterCarAI, RegisterAISensor,
              RegisterCarHorn, RegisterTrafficRoads, RegisterTrafficCar, RegisterTrafficController});
}

}  // namespace Game
