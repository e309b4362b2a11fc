#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"

namespace Game {

/// A waypoint for pedestrians, or for cars that bots drive. It is a zone: a car that enters it is sent on to
/// one of `nextWaypoints`, and a pedestrian notes it as his current waypoint.
class AIWaypointSystem : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<AIWaypointSystem>& type);

    std::vector<Ref<AIWaypointSystem>> nextWaypoints;
    bool isCarWaypoint = true;  ///< false: for pedestrians
    bool drawGizmos = true;     ///< not used by the game

    int nextWaypointIndex = 0;  ///< the last random choice for a car

    /// A random one of `nextWaypoints`, preferably one that is far away in the direction `playerDir`. This
    /// waypoint itself if there is no next one.
    AIWaypointSystem* GetNextAIWaypoint(const Vector3& playerDir);
    /// A next waypoint that leads away from the danger; this waypoint itself if none does.
    AIWaypointSystem* GetNextAwayFrom(const Vector3& danger);
    Vector3 GetRandomPosition() const;  ///< a random place in its zone

    static AIWaypointSystem* NearestForWalkers(const Vector3& place);  ///< null if there is none
    static Vector3 InsideBall();  ///< a random point in a ball with radius 1

    void OnCreate() override;
    void OnEnter(Collider& other) override;
};

}  // namespace Game
