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

/// An animal that strolls from waypoint to waypoint, stands about, and flees from whoever runs into it. A
/// zone beside its body makes it notice him earlier.
class AnimalController : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<AnimalController>& type);

    AuthoredCalls OnCollideAction;                             ///< at its first fright
    Ref<AIWaypointSystem> targetedWaypoint, roadSideWaypoint;  ///< the second: where it goes after a fright;
                                                               ///< without them the nearest ones for walkers
    WeakRef<Navigator> agent;
    Vector3 targetPosition;
    float distanceToTarget = 2;
    float changeAnimStateTime = 0;  ///< seconds until it decides anew
    WeakRef<Animator> animator;
    bool isIdle = false;
    LayerMask collisionLayers = 0;              ///< of what frightens it
    std::vector<Ref<AudioPlayer>> audioPlayer;  ///< its calls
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
