#pragma once

#include "game/missions/MissionEnemies.h"
#include "game/missions/MissionGenericBase.h"

namespace Game {

/// A fight against more and stronger people, the further the player has got. It ends with the combat zone's
/// event.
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

/// With fists: a bullet that hits a boxer loses it.
class MissionGenericMMA : public MissionGenericFight {
public:
    static void Describe(TypeBuilder<MissionGenericMMA>&) {}
    void ActivateMission() override;
};

class MissionGenericShooting : public MissionGenericFight {
public:
    static void Describe(TypeBuilder<MissionGenericShooting>&) {}
    void ActivateMission() override;
};

}  // namespace Game
