#pragma once

#include <functional>
#include <future>
#include <string>

#include "platform/core/Task.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Utility {

/// The SDK's way to the main thread. The behaviour host drains the queue once per frame.
class ThreadUtility {
public:
    using Action = std::function<void()>;

    /// Calls it within the call on the main thread, else in the next drain. Any thread.
    static void ExecuteOnMainThread(Action callback);
    /// Runs what was queued before this call, in order. When some of it fails the rest still runs; then the
    /// first error is thrown.
    static void InvokeAwaitingCallbacks();

    static bool IsMainThread();     ///< false everywhere until it is known
    static void SetMainThreadId();  ///< by the main thread, once the first scene has loaded

    /// Runs the method on a thread of that name and tells the log how it ended, then calls back from there.
    /// The future is ready after that; nobody has to wait for it.
    static std::shared_future<void> RunMethodInThread(std::string name, Action targetMethod,
                                                      Action callback = {});
    /// The same for a method that begins an operation there. The end is told on the main thread. The method
    /// must be no coroutine itself: those belong to the main thread.
    static std::shared_future<void> RunMethodInThreadAsync(std::string name,
                                                           std::function<Task<>()> targetMethod,
                                                           Action callback = {});

    static void Reset();  ///< as if the program had just begun: for tests
};

}  // namespace Veltrane::Utility
