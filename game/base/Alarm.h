#pragma once

#include "game/base/Static.h"
#include "platform/core/Math.h"

namespace Game {

/// What everybody hears who is near: somebody is hurt there, or shoots.
struct Alarm {
    static inline StaticEvent<const Vector3&> OnRaisedEvent;
};

}  // namespace Game
