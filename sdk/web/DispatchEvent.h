#pragma once

#include "platform/core/EngineLog.h"
#include "sdk/util/ThreadUtility.h"

namespace Veltrane::Web {

/// Raises an event of a web request, on the main thread or on the calling thread. Exceptions of handlers are
/// logged, so that the request can still raise its other events.
template <class Raise>
void DispatchEvent(bool inMainThread, Raise raise) {
    auto tell = [raise] { RunLogged(raise, "Error in an event of a web request: "); };
    if (inMainThread) return Utility::ThreadUtility::ExecuteOnMainThread(tell);
    tell();
}

}  // namespace Veltrane::Web
