#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Signal.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class AIWaypointSystem;
class Player;
class SpawnNPC;

/// Lets the pedestrians of the SpawnNPC beside it walk all ways of the city, and keeps them around the
/// player: for each whom he has left behind somebody else comes, where he isn't looking or far away.
/// Whoever of them is near violence runs from it.
class CityCrowd : public Component {
public:
    static void Describe(TypeBuilder<CityCrowd>& type);

    float nearest = 18, unnoticed = 50, farthest = 70;  ///< metres from the player
    float hearing = 18;                                 ///< metres

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { alarm = {}; }
    void OnFrame() override;

private:
    void OnAlarm(const Vector3& danger);
    void MakeWaypoints();
    void Replace(size_t who, const Vector3& center);
    AIWaypointSystem* FindPlace(const Vector3& center) const;
    bool IsSeen(const Vector3& place) const;

    ScopedConnection alarm;
    WeakRef<SpawnNPC> spawner;
    std::vector<WeakRef<AIWaypointSystem>> waypoints;
    bool isFilled = false;  ///< the first ones may stand in view
    Vector3 lastCenter;
    WeakRef<Player> played;
    size_t next = 0;  ///< of the pedestrians, to look at
};

}  // namespace Game
