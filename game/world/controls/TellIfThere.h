#pragma once

#include <algorithm>

#include "game/base/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// For a control that lets go when it is hidden. A window outlasts its scene for a moment, maybe with a
/// finger on it: then nobody listens any more.
inline void TellIfThere(const AuthoredCalls& listeners, const Value& value = {}) {
    auto isThere = [](auto& call) { return call.target || !call.target.Held(); };
    if (std::ranges::all_of(listeners.calls, isThere)) listeners.Run(value);
}

}  // namespace Game
