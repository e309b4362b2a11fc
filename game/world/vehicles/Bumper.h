#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Body;
}

namespace Game {

/// On every vehicle that somebody drives: nothing that it runs into ends the drive.
///
///     hedges, fences                              break off and cost some speed
///     trees, for heavy and fast ones              likewise, and much, or for who keeps pushing
///     heaps of earth                              sink, and it drives over what is left
///     a tree or a corner beside its middle        it glances off
///     a tree or a corner that stopped it          while it pushes it slides past, on the side with more room
///     a wall                                      holds it; who steers backs off a little, and turns
///     low rims, and what lies below it            it tries to hop over them while it pushes
///     who stands before a car that pushes         falls over, unhurt
///     lamps, and what broke off                   fly, and hold nobody once they lie there
///     crates and rubble that hold it              let it through after a moment
///
/// It stands before what reckons with crashes: nothing that broke off is one.
class Bumper : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<Bumper>&) {}

    void OnCreate() override;
    void OnHit(const Hit& hit) override;
    void OnTouching(Collider& other) override;

    /// Where its driver wants to go: 1 ahead, -1 back, 0 nowhere.
    float Wish() const;

private:
    float Push() const;
    float Weight(const Hit& hit) const;
    static Routine LetThrough(WeakRef<SceneObject> fallen);
    void GlanceOff(const Hit& hit);
    static Routine GoOnAsBefore(Bumper& self, float after);
    float Steered() const;
    bool MeansToBreak(const Collider& other) const;
    struct Front {
        float end = 0, width = 0;  ///< metres
    };
    Front FrontOf(float push) const;
    bool IsFree(const Vector3& middle, const Vector3& size) const;
    bool IsFreeAhead(float push) const;
    Vector3 FindWayPast(float push) const;
    static Routine SlidePast(Bumper& self);
    static Routine BackOff(Bumper& self, float push);

    WeakRef<Body> body;
    Routine passing, sliding;
    Vector3 way;                          ///< where it went before it glanced off
    double wayUntil = 0, touchedAt = 0;   ///< game time
    double heldSince = 0, heldUntil = 0;  ///< game time; a pause between two touches ends it
    Vector3 stuckAt;  ///< where it pushes in vain, also while it backs off and tries again
    double stuckSince = 0, stuckUntil = 0;  ///< game time
};

}  // namespace Game
