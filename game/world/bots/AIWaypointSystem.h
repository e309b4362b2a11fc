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
    bool isCarWaypoint = true;  ///< if false, the waypoint is for pedestrians
    bool drawGizmos = true;     ///< not used by the game

    int nextWaypointIndex = 0;  ///< index in nextWaypoints of the last choice for a car

    /// Returns a random element of `nextWaypoints`. Those that lie further away in the direction `playerDir`
    /// are more probable. Returns this waypoint if there is no next one.
    AIWaypointSystem* GetNextAIWaypoint(const Vector3& playerDir);
    /// Returns the element of `nextWaypoints` that leads away from `danger` most directly, or this waypoint
    /// if all of them lead towards `danger`.
    AIWaypointSystem* GetNextAwayFrom(const Vector3& danger);
    Vector3 GetRandomPosition() const;  ///< a random place in the waypoint's zone

    static AIWaypointSystem* NearestForWalkers(const Vector3& place);  ///< null if there is none
    static Vector3 InsideBall();  ///< a random point in a ball with radius 1

    void OnCreate() override;
    void OnEnter(Collider& other) override;
};

}  // namespace Game
