#pragma once

#include "game/missions/MissionDetails.h"
#include "game/missions/MissionEnemies.h"

namespace Game {

/// A shoot-out that isn't in MissionController's lists of missions. Events of the scene have to start and end
/// it, by calling StartMission() and MissionCompleted().
class MissionGeneric : public Component {
public:
    static void Describe(TypeBuilder<MissionGeneric>& type);

    MissionDetails missionDetails;
    std::vector<Ref<PlayerAI>> enemyTemplates;
    std::vector<Ref<AIWaypointSystem>> waypoints;
    Ref<SceneObject> waypointParent;
    Ref<CombatZone> combatZone;

    bool isCompleted = false;

    void StartMission(float difficulty);
    void MissionCompleted();
};

}  // namespace Game
