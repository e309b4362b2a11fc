#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Body;
}

namespace Game {

/// On every vehicle that somebody drives: nothing that it runs into ends the drive, except a wall.
///
///     hedges, fences; for heavy ones trees, too   break off and cost some speed
///     a tree or a corner beside its middle        it glances off, or turns away from it
///     who stands before a car that pushes         falls over, unhurt
///     what lies there and holds it for a moment   lets it through
///
/// It stands before what reckons with crashes: nothing that broke off is one.
class Bumper : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<Bumper>&) {}

    void OnCreate() override;
    void OnHit(const Hit& hit) override;
    void OnTouching(Collider& other) override;

private:
    void GlanceOff(const Hit& hit);
    static Routine GoOnAhead(Bumper& self, float after);
    float Push() const;
    void TurnFree(float push);

    WeakRef<Body> body;
    float away = 0;                       ///< from what it has met last: 1 is right, 0 neither
    double heldSince = 0, heldUntil = 0;  ///< game time; a pause between two touches ends it
};

}  // namespace Game
