#pragma once

#include <functional>
#include <future>
#include <string>

#include "platform/core/Hold.h"
#include "platform/core/Task.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Utility {

/// Runs functions on the main thread or on new threads. The BehaviourHost service calls
/// InvokeAwaitingCallbacks() once per frame. While this service doesn't run, MainThread does it.
class ThreadUtility {
public:
    using Action = std::function<void()>;

    /// On the main thread, calls the function at once. On other threads, adds it to a queue for the next
    /// InvokeAwaitingCallbacks().
    static void ExecuteOnMainThread(Action callback);
    /// Runs all functions that are in the queue now, in order. If some of them throw, the others still run;
    /// then the first exception is thrown again.
    static void InvokeAwaitingCallbacks();

    static bool IsMainThread();     ///< false on all threads before SetMainThreadId()
    static void SetMainThreadId();  ///< called on the main thread after the first scene has loaded

    /// Runs the method on a new thread with this name, logs how it ended, and then calls `callback` on the
    /// same thread. After that, the returned future is ready. It may be ignored.
    static std::shared_future<void> RunMethodInThread(std::string name, Action targetMethod,
                                                      Action callback = {});
    /// Like RunMethodInThread(), but for a method that starts an asynchronous operation and returns its task.
    /// When the task has ended, logs its result and calls `callback` on the main thread. The method itself
    /// must not be a coroutine, because it runs on the new thread, and coroutines run only on the main
    /// thread.
    static std::shared_future<void> RunMethodInThreadAsync(std::string name,
                                                           std::function<Task<>()> targetMethod,
                                                           Action callback = {});

    static void Reset();  ///< restores the state at the program's start; for tests
};

/// Taken by the BehaviourHost service while it runs: then only this service calls InvokeAwaitingCallbacks().
class DispatchHold : public platform::Hold {
public:
    void Take();
    void Release();
};

}  // namespace Veltrane::Utility
