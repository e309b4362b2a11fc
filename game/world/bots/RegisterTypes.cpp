#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterPlayerAI, RegisterCombatZone, RegisterAIWaypointSystem, RegisterCarAI, RegisterAISensor,
    RegisterCarHorn, RegisterTrafficCar, RegisterTrafficController, RegisterSpawnNPC, RegisterCityCrowd,
    RegisterBotSpawner, RegisterBenchSitter, RegisterAnimalController;

void RegisterBotsTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterPlayerAI, RegisterCombatZone, RegisterAIWaypointSystem, RegisterCarAI, RegisterAISensor,
              RegisterCarHorn, RegisterTrafficCar, RegisterTrafficController, RegisterSpawnNPC,
              RegisterCityCrowd, RegisterBotSpawner, RegisterBenchSitter, RegisterAnimalController});
}

}  // namespace Game
