#pragma once

#include "game/missions/MissionEnemies.h"
#include "game/missions/MissionGenericBase.h"

namespace Game {

/// A fight whose enemies become more and stronger with the difficulty. It ends when its CombatZone raises
/// OnCombatZoneCleaned.
class MissionGenericFight : public MissionGenericBase {
public:
    static void Describe(TypeBuilder<MissionGenericFight>& type);

    std::vector<Ref<PlayerAI>> enemyTemplates;
    std::vector<Ref<AIWaypointSystem>> waypoints;
    Ref<SceneObject> waypointParent;
    Ref<CombatZone> combatZone;

protected:
    std::vector<PlayerAI*> SpawnEnemies(PlayerAI::BotTypeEnum kind);
};

/// A fist fight. The mission fails when a bullet hits an enemy.
class MissionGenericMMA : public MissionGenericFight {
public:
    static void Describe(TypeBuilder<MissionGenericMMA>&) {}
    void ActivateMission() override;
    void MissionFailed() override;
};

class MissionGenericShooting : public MissionGenericFight {
public:
    static void Describe(TypeBuilder<MissionGenericShooting>&) {}
    void ActivateMission() override;
};

}  // namespace Game
