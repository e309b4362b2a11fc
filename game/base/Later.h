#pragma once

#include "game/base/Namespaces.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"

namespace Game {

// Functions that call a lambda with a component after a delay. The call is made even if the component is
// disabled in the meantime, but not if it is destroyed:
//
//     AfterRealSeconds(*window, 1, [](auto& shown) { shown.Show(); });
//
// Use StartRoutine() instead if the call must not come once the component's object is inactive.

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
