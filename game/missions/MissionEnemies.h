#pragma once

#include <vector>

#include "game/world/bots/PlayerAI.h"

namespace Game {

class AIWaypointSystem;
class CombatZone;

/// Whom a fight is against: copies of the templates at waypoints, more and stronger ones when it is
/// difficult.
struct MissionEnemies {
    const std::vector<Ref<PlayerAI>>& templates;
    std::vector<Ref<AIWaypointSystem>>& waypoints;
    SceneObject* waypointParent;  ///< when given, the waypoints below it take the list's place
    CombatZone* combatZone;       ///< they are its guards

    std::vector<PlayerAI*> Spawn(SceneObject& mission, PlayerAI::BotTypeEnum kind, float difficulty) const;
};

}  // namespace Game
