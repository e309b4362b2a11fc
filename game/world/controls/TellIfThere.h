#pragma once

#include <algorithm>

#include "game/base/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// Runs the calls unless one of their targets has been destroyed. Controls use this when they are let go: a
/// window outlives its scene for a moment, perhaps with a finger on a control.
inline void TellIfThere(const AuthoredCalls& listeners, const Value& value = {}) {
    auto isThere = [](auto& call) { return call.target || !call.target.Held(); };
    if (std::ranges::all_of(listeners.calls, isThere)) listeners.Run(value);
}

}  // namespace Game
