/*
 * Passes messages of the main thread to the registered listeners, synchronously and within the
 * call that writes to the log.
 */
#include "platform/core/LogListeners.h"

#include "platform/core/MainThread.h"
#include "platform/core/ThrowTrace.h"

namespace platform {
namespace {

/// Never destroyed, because destructors of other static objects may write to the log.
Signal<const LogMessage&>& Listeners() {
    static auto& listeners = *new Signal<const LogMessage&>();
    return listeners;
}

}  // namespace

Connection LogListeners::Add(Action<const LogMessage&> listener) {
    return Listeners().Add(std::move(listener));
}

void LogListeners::Raise(LogMessage message) {
    static thread_local bool isTelling = false;
    // Without isTelling, a listener that writes to the log would call itself endlessly. The check
    // for listeners comes before the trace is fetched, which saves that work when nobody listens.
    if (isTelling || !MainThread::Exists() || !MainThread::Current().IsHere() || Listeners().IsEmpty())
        return;
    isTelling = true;
    if (message.isException) message.trace = TraceOfLastThrow();
    Listeners().RaiseLogged("A listener of the log failed: ", message);
    isTelling = false;
}

}  // namespace platform
