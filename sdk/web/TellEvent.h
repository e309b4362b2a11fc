#pragma once

#include "platform/core/EngineLog.h"
#include "sdk/util/ThreadUtility.h"

namespace Veltrane::Web {

/// Raises a request's event on the main thread or else here, where nobody above would catch what a handler
/// throws.
template <class Raise>
void TellEvent(bool inMainThread, Raise raise) {
    if (inMainThread) return Utility::ThreadUtility::ExecuteOnMainThread(raise);
    RunLogged(raise, "Error in an event of a web request: ");
}

}  // namespace Veltrane::Web
