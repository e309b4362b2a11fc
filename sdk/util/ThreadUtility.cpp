#include "sdk/util/ThreadUtility.h"

#include <atomic>
#include <exception>
#include <pthread.h>
#include <thread>
#include <utility>

#include "platform/core/CallQueue.h"
#include "platform/core/MainThread.h"
#include "sdk/log/Log.h"

namespace Veltrane::Utility {
namespace {

/// Never destroyed, because other threads may run until the very end of the process.
auto& awaitingCallbacks = *new CallQueue;
std::atomic<std::thread::id> mainThreadId = std::thread::id();
std::atomic<bool> wasDispatched = false;
Holds dispatchers;  ///< main thread only

/// Runs the queued functions in the next frame if the BehaviourHost service doesn't run. Without this, the
/// start of the SDK could wait for ever: a remote configuration handler may need such a function before any
/// service has started.
void DispatchWithoutHost() {
    if (!MainThread::Exists()) return;
    MainThread::Current().Post([] {
        if (!dispatchers.Any()) ThreadUtility::InvokeAwaitingCallbacks();
    });
}

/// Runs a method and returns a text for the log that tells how it ended. Exceptions are logged.
std::string ResultOf(const std::function<void()>& run) {
    try {
        run();
        return "Success";
    } catch (const TaskCancelled&) {
        return "Async task cancelled.";
    } catch (const std::exception& error) {
        Log::ErrorFormat("Exception while executing thread:\n{0}", error.what());
    } catch (...) {
        Log::Error("Exception while executing thread:\nunknown error");
    }
    return "Unexpected error";
}

struct NamedThread {
    std::string name;
    ThreadUtility::Action callback;
    std::promise<void> ended;

    void Begin() const {
        pthread_setname_np(pthread_self(), name.substr(0, 15).c_str());  // Linux rejects longer names
        Log::InfoFormat("[Thread / {0}] Started", name);
    }
    void End(const std::string& result) {
        Log::InfoFormat("[Thread / {0}] Result: {1}", name, result);
        if (callback) callback();
        ended.set_value();
    }
};

/// Runs `steps` on a new thread. If `hasMethod` is false, because the caller passed an empty function, only
/// logs an error.
std::shared_future<void> RunInThread(std::string name, ThreadUtility::Action callback, bool hasMethod,
                                     std::function<void(const std::shared_ptr<NamedThread>&)> steps) {
    auto thread = std::make_shared<NamedThread>();
    thread->name = std::move(name);
    thread->callback = std::move(callback);
    auto ended = thread->ended.get_future().share();
    MainThread::Current().RunInBackground([thread, hasMethod, steps = std::move(steps)] {
        if (hasMethod) return steps(thread);
        Log::Error("Target method passed to the thread is null");
        thread->ended.set_value();
    });
    return ended;
}

}  // namespace

void ThreadUtility::ExecuteOnMainThread(Action callback) {
    if (!callback) return;
    if (!IsMainThread()) {
        awaitingCallbacks.Add(std::move(callback));
        return DispatchWithoutHost();
    }
    if (!wasDispatched) {
        Log::Warning(
            "The main thread dispatcher method was never called. Make sure that the method "
            "ThreadUtility.InvokeAwaitingCallbacks is invoked, or that BehaviourHost service is "
            "installed for Torvid.");
    }
    callback();
}

void ThreadUtility::InvokeAwaitingCallbacks() {
    wasDispatched = true;
    std::exception_ptr firstError;
    for (auto& callback : awaitingCallbacks.TakeAll()) {
        if (firstError) {
            RunLogged(callback, "Another awaiting callback has failed: ");
            continue;
        }
        try {
            callback();
        } catch (...) {
            firstError = std::current_exception();
        }
    }
    if (firstError) std::rethrow_exception(firstError);
}

bool ThreadUtility::IsMainThread() { return mainThreadId.load() == std::this_thread::get_id(); }
void ThreadUtility::SetMainThreadId() { mainThreadId = std::this_thread::get_id(); }

std::shared_future<void> ThreadUtility::RunMethodInThread(std::string name, Action targetMethod,
                                                          Action callback) {
    auto hasMethod = static_cast<bool>(targetMethod);
    return RunInThread(std::move(name), std::move(callback), hasMethod,
                       [targetMethod = std::move(targetMethod)](auto& thread) {
                           thread->Begin();
                           thread->End(ResultOf(targetMethod));
                       });
}

std::shared_future<void> ThreadUtility::RunMethodInThreadAsync(std::string name,
                                                               std::function<Task<>()> targetMethod,
                                                               Action callback) {
    auto hasMethod = static_cast<bool>(targetMethod);
    return RunInThread(
        std::move(name), std::move(callback), hasMethod,
        [targetMethod = std::move(targetMethod)](auto& thread) {
            thread->Begin();
            std::optional<Task<>> operation;
            auto result = ResultOf([&] { operation = targetMethod(); });
            if (!operation) return thread->End(result);
            MainThread::Current().Post([thread, task = *operation] {
                task.WhenDone([thread, task] { thread->End(ResultOf([&] { task.Result(); })); });
            });
        });
}

void ThreadUtility::Reset() {
    awaitingCallbacks.TakeAll();
    mainThreadId = std::thread::id();
    wasDispatched = false;
}

void DispatchHold::Take() { Hold::Take(dispatchers); }

void DispatchHold::Release() {
    if (!IsTaken()) return;
    Hold::Release();
    DispatchWithoutHost();  // runs what the service has left
}

}  // namespace Veltrane::Utility
