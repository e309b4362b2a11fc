#pragma once

// Tasks: operations that end later, for example downloads. A coroutine that returns a Task runs at once up to
// the first `co_await` of an unfinished task. When that task has ended, the coroutine continues on the main
// thread:
//
//     Task<Picture> LoadLogo(Web& web) {
//         WebRequest request{.url = "https://…"};
//         auto answer = co_await web.Send(std::move(request));
//         co_return DecodePicture(answer.body);
//     }
//
// Traps of g++ 12:
//
// - It destroys a lambda with captures, or an aggregate (a structure without a constructor, like WebRequest),
//   twice when it is made inside a `co_await` expression. That corrupts memory as soon as it holds a text or
//   a pointer. Make it in a statement of its own, as above. Objects that a function returns or a constructor
//   makes are safe.
// - Write no `co_await` inside a conditional expression or a braced initialiser.
//
// A lambda that is itself a coroutine must not capture anything: the lambda is gone when the coroutine goes
// on. Pass parameters instead.

#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <stdexcept>
#include <variant>
#include <vector>

#include "platform/core/EngineLog.h"
#include "platform/core/MainThread.h"
#include "platform/core/Signal.h"

namespace platform {

/// The exception with which a cancelled task ends.
class TaskCancelled : public std::runtime_error {
public:
    TaskCancelled() : std::runtime_error("The operation was cancelled.") {}
};
class TaskTimeout : public std::runtime_error {
public:
    TaskTimeout() : std::runtime_error("The operation has timed out.") {}
};

/// The result or error of a task, shared by all copies of the task. Main thread only: other threads set the
/// result through a TaskSource.
template <class T>
class TaskState {
public:
    using Stored = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

    bool IsDone() const { return value || error; }
    void Succeed(Stored result) {
        if (IsDone()) return;
        value.emplace(std::move(result));
        Continue();
    }
    void Fail(std::exception_ptr reason) {
        if (IsDone()) return;
        error = std::move(reason);
        Continue();
    }
    void WhenDone(std::function<void()> call) {
        if (IsDone()) {
            call();
        } else {
            waiting.push_back(std::move(call));
        }
    }
    T Result() const {
        if (error) std::rethrow_exception(error);
        if constexpr (!std::is_void_v<T>) return *value;
    }
    std::exception_ptr Error() const { return error; }

private:
    void Continue() {
        auto calls = std::exchange(waiting, {});
        for (auto& call : calls) RunLogged(call, "Error in what follows a task: ");
    }

    std::optional<Stored> value;
    std::exception_ptr error;
    std::vector<std::function<void()>> waiting;
};

template <class T>
struct TaskPromise;

/// An operation that has begun. Copies refer to the same operation, which goes on even if all copies are
/// destroyed.
template <class T = void>
class [[nodiscard]] Task {
public:
    using promise_type = TaskPromise<T>;

    explicit Task(std::shared_ptr<TaskState<T>> state) : state(std::move(state)) {}

    bool IsDone() const { return state->IsDone(); }
    bool HasFailed() const { return state->Error() != nullptr; }
    /// Call only when IsDone(). If the operation has failed, throws its exception.
    T Result() const { return state->Result(); }
    /// Runs `call` when the operation has ended, at once if it has already ended.
    void WhenDone(std::function<void()> call) const { state->WhenDone(std::move(call)); }

    /// For tasks that nobody awaits: logs the exception if the task fails, except when it is cancelled.
    void Detach() const {
        state->WhenDone([state = state.get()] {
            try {
                if (state->Error()) std::rethrow_exception(state->Error());
            } catch (const TaskCancelled&) {
            } catch (...) {
                EngineLog::CaughtError("Error in a detached task: ");
            }
        });
    }

    auto operator co_await() const {
        struct Awaiter {
            std::shared_ptr<TaskState<T>> state;
            bool await_ready() const { return state->IsDone(); }
            void await_suspend(std::coroutine_handle<> caller) {
                state->WhenDone([caller] { caller.resume(); });
            }
            T await_resume() const { return state->Result(); }
        };
        return Awaiter{state};
    }

private:
    std::shared_ptr<TaskState<T>> state;
};

/// Creates a task and ends it with a result or an error, for operations that aren't coroutines, such as those
/// with callbacks. If the last copy of the source is destroyed without a result, the task is cancelled. Any
/// thread may set the result. Coroutines that await the task continue on the main thread: before Succeed()
/// returns if it is called on the main thread, otherwise later.
template <class T = void>
class TaskSource {
public:
    TaskSource() : pending(std::make_shared<PendingResult>()) {}

    platform::Task<T> Task() const { return platform::Task<T>(pending->state); }
    void Succeed(typename TaskState<T>::Stored value = {}) const {
        OnMainThread([pending = pending, value = std::move(value)] { pending->state->Succeed(value); });
    }
    void Fail(std::exception_ptr error) const {
        OnMainThread([pending = pending, error] { pending->state->Fail(error); });
    }
    void Cancel() const { Fail(std::make_exception_ptr(TaskCancelled())); }

private:
    struct PendingResult {
        std::shared_ptr<TaskState<T>> state = std::make_shared<TaskState<T>>();
        /// Cancels the task if it has no result yet. A result from another thread is set by a call that is
        /// posted to the main thread. That call keeps this PendingResult alive, so the result comes first.
        ~PendingResult() {
            OnMainThread([state = state] { state->Fail(std::make_exception_ptr(TaskCancelled())); });
        }
    };

    static void OnMainThread(std::function<void()> call) {
        if (!MainThread::Exists() || MainThread::Current().IsHere()) {
            call();
        } else {
            MainThread::Current().Post(std::move(call));
        }
    }

    std::shared_ptr<PendingResult> pending;
};

template <class T>
struct TaskPromiseBase {
    /// Runs at the coroutine's end: destroys the coroutine with all its variables and parameters, then ends
    /// the task.
    struct End {
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<TaskPromise<T>> ended) const noexcept {
            auto state = ended.promise().state;
            auto result = std::move(ended.promise().result);
            auto error = ended.promise().error;
            ended.destroy();
            if (error) {
                state->Fail(std::move(error));
            } else {
                state->Succeed(std::move(*result));
            }
        }
        void await_resume() const noexcept {}
    };

    Task<T> get_return_object() { return Task<T>(state); }
    std::suspend_never initial_suspend() noexcept { return {}; }
    End final_suspend() noexcept { return {}; }
    void unhandled_exception() { error = std::current_exception(); }

    std::shared_ptr<TaskState<T>> state = std::make_shared<TaskState<T>>();
    std::optional<typename TaskState<T>::Stored> result;
    std::exception_ptr error;
};
template <class T>
struct TaskPromise : TaskPromiseBase<T> {
    void return_value(T value) { this->result.emplace(std::move(value)); }
};
template <>
struct TaskPromise<void> : TaskPromiseBase<void> {
    void return_void() { result.emplace(); }
};

/// Given to an operation so that it can be cancelled by the matching CancellationSource. Any thread may use
/// it.
class CancellationToken {
public:
    CancellationToken() = default;  ///< a token that is never cancelled
    bool IsCancelled() const { return state && state->cancelled; }
    void ThrowIfCancelled() const {
        if (IsCancelled()) throw TaskCancelled();
    }
    /// Runs `call` when the token is cancelled, at once if it already is.
    Connection WhenCancelled(Action<> call) const {
        if (!state) return {};
        {
            std::lock_guard hold(state->lock);
            if (!state->cancelled) return state->signal.Add(std::move(call));
        }
        call();
        return {};
    }

private:
    friend class CancellationSource;
    struct State {
        SpinLock lock;  ///< makes sure that a call added during Cancel() runs exactly once
        std::atomic<bool> cancelled{false};
        Signal<> signal;
    };
    std::shared_ptr<State> state;
};

/// Creates a CancellationToken and cancels it. Copies share the same token.
class CancellationSource {
public:
    CancellationSource() { token.state = std::make_shared<CancellationToken::State>(); }
    const CancellationToken& Token() const { return token; }
    void Cancel() const {
        {
            std::lock_guard hold(token.state->lock);
            if (token.state->cancelled.exchange(true)) return;
        }
        token.state->signal.RaiseLogged("Error in what follows a cancellation: ");
    }

private:
    CancellationToken token;
};

/// A task that ends after the given seconds of real time, or is cancelled by the token.
Task<> Delay(float seconds, CancellationToken token = {});

/// A task whose result is the index of the first of the given tasks that ends, successfully or not.
template <class T>
Task<size_t> WhenAny(const std::vector<Task<T>>& tasks) {
    TaskSource<size_t> first;
    for (size_t i = 0; i < tasks.size(); ++i) {
        tasks[i].WhenDone([first, i] { first.Succeed(i); });
    }
    return first.Task();
}

/// Ends like the given task, or with the exception TaskTimeout after the given seconds of real time. A
/// timeout doesn't stop the operation itself: use its CancellationToken for that.
template <class T>
Task<T> WithTimeout(Task<T> task, float seconds) {
    TaskSource<T> outcome;
    CancellationSource done;
    task.WhenDone([task, outcome, done] {
        done.Cancel();
        try {
            if constexpr (std::is_void_v<T>) {
                task.Result();
                outcome.Succeed();
            } else {
                outcome.Succeed(task.Result());
            }
        } catch (...) {
            outcome.Fail(std::current_exception());
        }
    });
    auto limit = Delay(seconds, done.Token());
    limit.WhenDone([limit, outcome] {
        if (!limit.HasFailed()) outcome.Fail(std::make_exception_ptr(TaskTimeout()));
    });
    return outcome.Task();
}

/// Runs the job on a new thread. The returned task ends with the job's result or exception.
template <class Job, class T = std::invoke_result_t<Job>>
Task<T> InBackground(Job job) {
    TaskSource<T> outcome;
    MainThread::Current().RunInBackground([outcome, job = std::move(job)]() mutable {
        try {
            if constexpr (std::is_void_v<T>) {
                job();
                outcome.Succeed();
            } else {
                outcome.Succeed(job());
            }
        } catch (...) {
            outcome.Fail(std::current_exception());
        }
    });
    return outcome.Task();
}

}  // namespace platform
