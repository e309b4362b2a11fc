#pragma once

#include "platform/core/EngineLog.h"
#include "sdk/util/ThreadUtility.h"

namespace Veltrane::Web {

/// Raises a request's event on the main thread or else here. What a handler throws ends in the log: the
/// request has more to tell.
template <class Raise>
void TellEvent(bool inMainThread, Raise raise) {
    auto tell = [raise] { RunLogged(raise, "Error in an event of a web request: "); };
    if (inMainThread) return Utility::ThreadUtility::ExecuteOnMainThread(tell);
    tell();
}

}  // namespace Veltrane::Web
