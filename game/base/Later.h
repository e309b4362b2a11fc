#pragma once

#include <functional>
#include <type_traits>

#include "game/base/Namespaces.h"
#include "platform/core/Ref.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"

namespace Game {

// Calls that come though the component or its object has been switched off meanwhile, but not when it is
// gone, even if somebody still holds it. They hold nobody:
//
//     AfterRealSeconds(*window, 1, [](auto& shown) { shown.Show(); });
//     closed = Core::UI->WindowWillHide().Add(IfStillThere(*this, &PhoneHUD::Ring));
//
// Whoever listens to what outlives its scene does so in the second way. What is to end with being switched
// off is for StartRoutine().

/// The call may be a method, or take who is there before the signal's values, or only these.
template <class T, class Call>
auto IfStillThere(T& who, Call call) {
    return [who = WeakRef<T>(&who), call]<class... Values>(Values&&... values) {
        if (!who) return;
        if constexpr (std::is_invocable_v<const Call&, T&, Values...>) {
            std::invoke(call, *who, values...);
        } else {
            call(values...);
        }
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
