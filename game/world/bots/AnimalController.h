#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Layers.h"

namespace platform {
class Animator;
class Navigator;
}  // namespace platform

namespace Game {

class AIWaypointSystem;
class AudioPlayer;

/// An animal that walks from waypoint to waypoint, stands still now and then, and runs away from people and
/// vehicles that touch it. If its object also has a zone, it runs away from everybody who enters the zone.
class AnimalController : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<AnimalController>& type);

    AuthoredCalls OnCollideAction;  ///< called only the first time that the animal is frightened
    // The animal walks to targetedWaypoint. When it is frightened, it changes to roadSideWaypoint. If
    // targetedWaypoint is null at the start, the nearest waypoint for pedestrians is used. If
    // roadSideWaypoint is null, the animal goes back to its first waypoint instead.
    Ref<AIWaypointSystem> targetedWaypoint, roadSideWaypoint;
    WeakRef<Navigator> agent;
    Vector3 targetPosition;
    float distanceToTarget = 2;  ///< metres; the animal has arrived when it is this close to targetPosition
    float changeAnimStateTime = 0;  ///< seconds until it decides again whether to walk or stand
    WeakRef<Animator> animator;
    bool isIdle = false;
    LayerMask collisionLayers = 0;              ///< layers of the objects that frighten it
    std::vector<Ref<AudioPlayer>> audioPlayer;  ///< sounds that it makes
    bool scared = false;

    void RunAway();
    void DestinationTargetReached();

    void OnStart() override;
    void OnFrame() override;
    void OnHit(const Hit& hit) override { TakeFright(*hit.other); }
    void OnTouching(Collider& other) override { Flee(other); }
    void OnEnter(Collider& other) override { TakeFright(other); }
    void OnInside(Collider& other) override { Flee(other); }

private:
    bool Fears(const Collider& other) const;
    void TakeFright(Collider& other);
    void Flee(const Collider& other);
    void Decide();
    void Stand();
    void Stroll();
    void Call();
    void Move(float speed, float pace);
};

}  // namespace Game
