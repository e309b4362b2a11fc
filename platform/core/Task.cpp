/*
 * Builds a task that the timer or the token ends, whichever is first.
 */
#include "platform/core/Task.h"

namespace platform {

Task<> Delay(float seconds, CancellationToken token) {
    TaskSource<> outcome;
    if (token.IsCancelled()) {
        outcome.Cancel();
        return outcome.Task();
    }
    auto whenCancelled = token.WhenCancelled([outcome] { outcome.Cancel(); });
    MainThread::Current().PostAfter(seconds, [outcome, whenCancelled]() mutable {
        whenCancelled.Disconnect();
        // After a cancellation this changes nothing, because a task keeps its first result.
        outcome.Succeed();
    });
    return outcome.Task();
}

}  // namespace platform
