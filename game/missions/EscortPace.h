#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// A car that the player clears the road for: it waits for who was left behind on foot, until he drives or is
/// near.
class EscortPace : public Component {
public:
    static void Describe(TypeBuilder<EscortPace>& type);

    void DriveOn();  ///< for scenes: it waits no more

    void OnEnable() override { pacing = StartRoutine(Pace(*this)); }

private:
    static Routine Pace(EscortPace& self);
    bool HasLostPlayer() const;

    Routine pacing;
};

}  // namespace Game
