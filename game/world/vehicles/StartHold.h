#pragma once

#include "game/base/Static.h"
#include "platform/core/Hold.h"

namespace Game {

/// While this hold is taken, the player's car keeps its brakes on, for example until a race starts. The
/// player can still steer.
class StartHold : public Hold {
public:
    void Take() { Hold::Take(*holds); }
    static bool IsAnyTaken() { return holds->Any(); }

private:
    static inline Static<Holds> holds;
};

}  // namespace Game
