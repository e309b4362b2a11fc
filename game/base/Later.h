#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Ref.h"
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
auto IfStillThere(T& who, Call call) {
    return [who = Ref<T>(&who), call] {
        if (who) call(*who);
    };
}

template <class T, class Call>
void AfterRealSeconds(T& who, float seconds, Call call) {
    if (Core::BehaviourHost) Core::BehaviourHost->InvokeAfterRealtime(IfStillThere(who, call), seconds);
}

/// Of game time, which may stand still.
template <class T, class Call>
void AfterSeconds(T& who, float seconds, Call call) {
    if (Core::BehaviourHost) Core::BehaviourHost->InvokeAfter(IfStillThere(who, call), seconds);
}

}  // namespace Game
