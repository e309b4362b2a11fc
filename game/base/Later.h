#pragma once

#include "game/base/Namespaces.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"

namespace Game {

// Calls that a component makes after a delay. A component that was disabled before the call still makes it, a
// destroyed one doesn't:
//
//     AfterRealSeconds(*window, 1, [](auto& shown) { shown.Show(); });
//
// If disabling the component shall cancel the call, use StartRoutine().

template <class T, class Call>
void AfterRealSeconds(T& who, float seconds, Call call) {
    if (Core::BehaviourHost) Core::BehaviourHost->InvokeAfterRealtime({&who, call}, seconds);
}

/// Makes the call after `seconds` of game time, which stands still while the game is paused.
template <class T, class Call>
void AfterSeconds(T& who, float seconds, Call call) {
    if (Core::BehaviourHost) Core::BehaviourHost->InvokeAfter({&who, call}, seconds);
}

}  // namespace Game
