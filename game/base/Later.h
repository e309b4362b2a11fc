#pragma once

#include "game/base/Namespaces.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"

namespace Game {

// Calls that come though the component or its object has been switched off meanwhile, but not when it is
// gone:
//
//     AfterRealSeconds(*window, 1, [](auto& shown) { shown.Show(); });
//
// What is to end with being switched off is for StartRoutine().

template <class T, class Call>
void AfterRealSeconds(T& who, float seconds, Call call) {
    if (Core::BehaviourHost) Core::BehaviourHost->InvokeAfterRealtime({&who, call}, seconds);
}

/// Of game time, which may stand still.
template <class T, class Call>
void AfterSeconds(T& who, float seconds, Call call) {
    if (Core::BehaviourHost) Core::BehaviourHost->InvokeAfter({&who, call}, seconds);
}

}  // namespace Game
