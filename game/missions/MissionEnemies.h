#pragma once

#include <vector>

#include "game/world/bots/PlayerAI.h"

namespace Game {

class AIWaypointSystem;
class CombatZone;

/// Creates the enemies for a fight: copies of random templates at random waypoints. The higher the
/// difficulty, the more and the stronger they are.
struct MissionEnemies {
    const std::vector<Ref<PlayerAI>>& templates;
    std::vector<Ref<AIWaypointSystem>>& waypoints;
    SceneObject* waypointParent;  ///< if not null, `waypoints` is filled with those below it
    CombatZone* combatZone;       ///< gets the enemies as guards; may be null

    std::vector<PlayerAI*> Spawn(SceneObject& mission, PlayerAI::BotTypeEnum kind, float difficulty) const;
};

}  // namespace Game
