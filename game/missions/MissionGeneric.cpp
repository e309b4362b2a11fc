#include "game/missions/MissionGeneric.h"

#include "game/missions/EndOfMission.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/CombatZone.h"

namespace Game {

void MissionGeneric::Describe(TypeBuilder<MissionGeneric>& type) {
    type.Field<&MissionGeneric::missionDetails>()
        .Field<&MissionGeneric::enemyTemplates>()
        .Field<&MissionGeneric::waypoints>()
        .Field<&MissionGeneric::waypointParent>()
        .Field<&MissionGeneric::combatZone>()
        .Method("StartMission", &MissionGeneric::StartMission)
        .Method("MissionCompleted", &MissionGeneric::MissionCompleted);
}

void MissionGeneric::StartMission(float difficulty) {
    MissionEnemies enemies{enemyTemplates, waypoints, waypointParent, combatZone};
    enemies.Spawn(Owner(), PlayerAI::BotTypeEnum::PatrolShooter, difficulty);
}

void MissionGeneric::MissionCompleted() {
    constexpr float Delay = 2;
    if (std::exchange(isCompleted, true)) return;
    EndOfMission::WinLater(*this, Delay);
}

void RegisterMissionGeneric(TypeRegistry& types) {
    AddComponent<MissionGeneric>(types, "Game.MissionGeneric");
}

}  // namespace Game
