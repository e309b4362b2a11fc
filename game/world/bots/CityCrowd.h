#pragma once

#include <vector>

#include "game/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class AIWaypointSystem;
class SpawnNPC;

/// Lets the pedestrians of the SpawnNPC beside it walk all ways of the city, and keeps them around the
/// player: for each whom he has left behind somebody else comes, where he isn't looking or far away.
class CityCrowd : public Component {
public:
    static void Describe(TypeBuilder<CityCrowd>& type);

    float nearest = 18, unnoticed = 50, farthest = 70;  ///< metres from the player

    void OnCreate() override;
    void OnFrame() override;

private:
    void MakeWaypoints();
    AIWaypointSystem* FindPlace(const Vector3& center) const;
    bool IsSeen(const Vector3& place) const;

    WeakRef<SpawnNPC> spawner;
    std::vector<WeakRef<AIWaypointSystem>> waypoints;
    bool isFilled = false;  ///< the first ones may stand in view
    size_t next = 0;        ///< of the pedestrians, to look at
};

}  // namespace Game
