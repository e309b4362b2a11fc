#pragma once

#include "game/base/Namespaces.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"

namespace Game {

// Delayed calls for a component. They are made even if the component or its object was disabled in the
// meantime, but not if it was destroyed:
//
//     AfterRealSeconds(*window, 1, [](auto& shown) { shown.Show(); });
//
// If disabling the component shall cancel the call, use StartRoutine().

template <class T, class Call>
void AfterRealSeconds(T& who, float seconds, Call call) {
    if (Core::BehaviourHost) Core::BehaviourHost->InvokeAfterRealtime({&who, call}, seconds);
}

/// Counts game time, which stands still while the game is paused.
template <class T, class Call>
void AfterSeconds(T& who, float seconds, Call call) {
    if (Core::BehaviourHost) Core::BehaviourHost->InvokeAfter({&who, call}, seconds);
}

}  // namespace Game
