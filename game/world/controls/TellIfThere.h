#pragma once

#include <algorithm>

#include "game/base/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// Runs the calls unless one of their targets has been destroyed. That happens when a scene ends while a
/// finger holds a control: the control's window is destroyed a moment after the scene, and only then is the
/// control let go.
inline void TellIfThere(const AuthoredCalls& listeners, const Value& value = {}) {
    auto isThere = [](auto& call) { return call.target || !call.target.Held(); };
    if (std::ranges::all_of(listeners.calls, isThere)) listeners.Run(value);
}

}  // namespace Game
