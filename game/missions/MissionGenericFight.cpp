#include "game/missions/MissionGenericFight.h"

#include "game/missions/MissionStage.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/CombatZone.h"
#include "game/world/people/Health.h"

namespace Game {

void MissionGenericFight::Describe(TypeBuilder<MissionGenericFight>& type) {
    type.Field<&MissionGenericFight::enemyTemplates>()
        .Field<&MissionGenericFight::waypoints>()
        .Field<&MissionGenericFight::waypointParent>()
        .Field<&MissionGenericFight::combatZone>();
}

std::vector<PlayerAI*> MissionGenericFight::SpawnEnemies(PlayerAI::BotTypeEnum kind) {
    MissionEnemies enemies{enemyTemplates, waypoints, waypointParent, combatZone};
    return enemies.Spawn(Owner(), kind, difficulty);
}

void MissionGenericMMA::ActivateMission() {
    MissionGenericFight::ActivateMission();
    for (auto boxer : SpawnEnemies(PlayerAI::BotTypeEnum::Boxer)) {
        boxer->maxMoveSpeed = 4.5f;
        if (auto health = boxer->Find<Health>()) {
            health->OnHitByBullet.calls.push_back({&Owner(), this, "MissionFailed", {}});
        }
    }
}

void MissionGenericMMA::MissionFailed() {
    if (auto stage = Find<MissionStage>()) stage->ExplainFailure("endless_melee_failed");
    MissionGenericFight::MissionFailed();
}

void MissionGenericShooting::ActivateMission() {
    MissionGenericFight::ActivateMission();
    SpawnEnemies(PlayerAI::BotTypeEnum::PatrolShooter);
}

void RegisterMissionGenericFight(TypeRegistry& types) {
    AddComponent<MissionGenericFight, MissionGenericBase>(types, "Game.MissionGenericFight");
    AddComponent<MissionGenericMMA, MissionGenericFight>(types, "Game.MissionGenericMMA");
    AddComponent<MissionGenericShooting, MissionGenericFight>(types, "Game.MissionGenericShooting");
}

}  // namespace Game
