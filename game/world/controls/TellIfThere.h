#pragma once

#include <algorithm>

#include "game/base/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// Runs the calls unless one of their targets has been destroyed. Controls use this because a
/// window is destroyed a moment later than its scene: a control that a finger still holds is then let go when
/// its targets no longer exist.
inline void TellIfThere(const AuthoredCalls& listeners, const Value& value = {}) {
    auto isThere = [](auto& call) { return call.target || !call.target.Held(); };
    if (std::ranges::all_of(listeners.calls, isThere)) listeners.Run(value);
}

}  // namespace Game
