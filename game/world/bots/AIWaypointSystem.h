#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"

namespace Game {

/// A place on the way of walkers or of cars that bots drive: a zone that sends them on to one of the next.
class AIWaypointSystem : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<AIWaypointSystem>& type);

    std::vector<Ref<AIWaypointSystem>> nextWaypoints;
    bool isCarWaypoint = true;  ///< else for walkers
    bool drawGizmos = true;

    int nextWaypointIndex = 0;  ///< last drawn for a car

    /// By chance, rather one that lies far ahead; this one itself when it is the last.
    AIWaypointSystem* GetNextAIWaypoint(const Vector3& playerDir);
    AIWaypointSystem* GetNextAwayFrom(const Vector3& danger);  ///< this one itself when all lead back there
    Vector3 GetRandomPosition() const;                         ///< somewhere in its zone

    static AIWaypointSystem* NearestForWalkers(const Vector3& place);  ///< none in a scene without
    static Vector3 InsideBall();                                       ///< of radius 1, by chance

    void OnCreate() override;
    void OnEnter(Collider& other) override;
};

}  // namespace Game
