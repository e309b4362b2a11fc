#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Body;
}

namespace Game {

/// Keeps a vehicle from getting stuck at things that it runs into. What happens depends on the thing:
///
///     hedge, fence               breaks off and costs the vehicle some speed
///     tree                       breaks off if the vehicle is heavy or fast, or keeps pushing
///     heap of earth              sinks, and the vehicle drives over the rest
///     tree or corner of a house  the vehicle glances off, or slides past while its driver accelerates
///     wall                       stops the vehicle; if the driver steers, it backs off a little and turns
///     low edge, thing under car  the vehicle hops over it while its driver accelerates
///     person                     falls over, unhurt, when the vehicle pushes against him
///     lamp, broken-off thing     flies away, and vehicles pass through it once it has landed
///     crate, rubble              stops the vehicle for a moment, then lets it pass through
///
/// Must come before the CarController in the object's list of components. It then handles each impact first,
/// so that the CarController doesn't count a thing that breaks off as a crash.
class Bumper : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<Bumper>&) {}

    void OnCreate() override;
    void OnHit(const Hit& hit) override;
    void OnTouching(Collider& other) override;

    /// The direction in which the driver accelerates: 1 ahead, -1 back, 0 when he doesn't.
    float DrivingDirection() const;

    /// Whether the vehicle has this many metres of room: ahead if `push` is 1, behind it if `push` is -1.
    bool HasRoom(float push, float metres) const;

private:
    float Push() const;
    float Weight(const Hit& hit) const;
    static Routine LetThrough(WeakRef<SceneObject> fallen);
    void GlanceOff(const Hit& hit);
    static Routine GoOnAsBefore(Bumper& self, float after);
    float Steered() const;
    bool MeansToBreak(const Collider& other) const;
    struct Front {
        float end = 0, width = 0;  ///< metres; `end` is the distance from the vehicle's middle
    };
    Front FrontOf(float push) const;
    bool IsFree(const Vector3& middle, const Vector3& size) const;
    Vector3 FindWayPast(float push) const;
    static Routine SlidePast(Bumper& self);
    static Routine BackOff(Bumper& self, float push);

    WeakRef<Body> body;
    Routine passing, sliding;
    Vector3 directionBefore;              ///< direction of the vehicle before it glanced off
    double returnsUntil = 0;              ///< game time until which it may return to directionBefore
    double touchedAt = 0;                 ///< game time when it last touched something
    double heldSince = 0, heldUntil = 0;  ///< game times between which something holds the vehicle
    Vector3 stuckAt;  ///< where the vehicle got stuck; stays the same while it backs off and tries again
    /// Game times: when the vehicle got stuck at `stuckAt`, and until when it counts as stuck there. Each
    /// push extends the latter.
    double stuckSince = 0, stuckUntil = 0;
};

}  // namespace Game
