#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Makes a bot's car that the player escorts wait when he is on foot and too far behind. The car drives on
/// when he sits in a vehicle or is near again.
class EscortPace : public Component {
public:
    static void Describe(TypeBuilder<EscortPace>& type);

    void DriveOn();  ///< from now on, the car doesn't wait for the player; called by scenes

    void OnEnable() override { pacing = StartRoutine(Pace(*this)); }

private:
    static Routine Pace(EscortPace& self);
    bool HasLostPlayer() const;

    Routine pacing;
};

}  // namespace Game
