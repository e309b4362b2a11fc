#pragma once

#include <algorithm>

#include "game/base/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// Runs the calls, or none of them if the target of one has been destroyed. Needed when a scene ends while a
/// finger holds a control: the control is released only after the scene's objects have been destroyed.
inline void TellIfThere(const AuthoredCalls& listeners, const Value& value = {}) {
    auto isThere = [](auto& call) { return call.target || !call.target.Held(); };
    if (std::ranges::all_of(listeners.calls, isThere)) listeners.Run(value);
}

}  // namespace Game
