#pragma once

#include "platform/core/EngineLog.h"
#include "sdk/events/Event.h"
#include "sdk/ui/CallArgs.h"

namespace Veltrane::UI {

/// Runs the calls that a control's author set up, then tells the listeners. The control goes on whatever they
/// throw.
template <class T>
void TellChange(const Events::Event<T>& configured, const Signal<const T&>& changed, const T& value) {
    RunLogged([&] { configured.Execute(value); }, ListenerError);
    changed.RaiseLogged(ListenerError, value);
}

}  // namespace Veltrane::UI
