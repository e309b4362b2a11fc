#pragma once

#include "platform/core/EngineLog.h"
#include "sdk/events/Event.h"
#include "sdk/ui/CallArgs.h"

namespace Veltrane::UI {

/// Tells that a control's value has changed: executes the configured event, then raises the signal.
/// Exceptions of the listeners are logged.
template <class T>
void RaiseChange(const Events::Event<T>& configured, const Signal<const T&>& changed, const T& value) {
    RunLogged([&] { configured.Execute(value); }, ListenerError);
    changed.RaiseLogged(ListenerError, value);
}

}  // namespace Veltrane::UI
