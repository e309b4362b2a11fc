#pragma once

#include "game/base/Static.h"
#include "platform/core/Math.h"

namespace Game {

/// Raised with the position where somebody is hurt or shoots, so that people nearby can react.
struct Alarm {
    static inline StaticEvent<const Vector3&> OnRaisedEvent;
};

}  // namespace Game
