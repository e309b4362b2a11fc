#pragma once

// Routines: functions that can wait between their steps. They are coroutines:
//
//     Routine Blink(Lamp& lamp) {
//         while (true) {
//             lamp.Toggle();
//             co_yield Seconds(0.5f);
//         }
//     }
//
// A component starts a routine with StartRoutine(). RoutineRunner describes when a waiting routine continues.

#include <coroutine>
#include <functional>
#include <utility>
#include <variant>
#include <vector>

#include "platform/core/BlockPool.h"
#include "platform/core/DueQueue.h"
#include "platform/core/Task.h"

namespace platform {

class RoutineOwner;
class RoutineRunner;

struct NextFrame {};
struct EndOfFrame {};
struct Seconds {
    explicit Seconds(float value) : value(value) {}
    float value;  ///< scaled time: doesn't pass while the clock's scale is 0
};
struct RealSeconds {
    explicit RealSeconds(float value) : value(value) {}
    float value;
};
/// Waits until the condition is true. It is checked at once, then once per frame.
struct Until {
    explicit Until(std::function<bool()> condition) : condition(std::move(condition)) {}
    std::function<bool()> condition;
};

/// A handle to a coroutine that waits between its steps. Copies refer to the same coroutine. It does nothing
/// until it is started. After it was stopped, it can be started again and continues where it was. When the
/// last handle to a waiting coroutine is gone, its local variables are destroyed. Main thread only.
class Routine {
public:
    struct promise_type;

    Routine() = default;
    Routine(const Routine& other) : Routine(other.frame) {}
    Routine(Routine&& other) noexcept : frame(std::exchange(other.frame, nullptr)) {}
    Routine& operator=(Routine other) noexcept {
        std::swap(frame, other.frame);
        return *this;
    }
    ~Routine() {
        if (frame && --frame->holders == 0) End(*frame);
    }
    /// Whether it ran to its end; also true for an empty handle.
    bool IsFinished() const { return !frame || frame->steps.done(); }
    bool IsRunning() const { return frame && frame->runner; }  ///< started and neither finished nor stopped
    explicit operator bool() const { return frame != nullptr; }
    friend bool operator==(const Routine& a, const Routine& b) { return a.frame == b.frame; }

private:
    friend class RoutineRunner;
    friend class RoutineOwner;

    /// The state of one coroutine. Its memory is reused for later routines but never freed, because lists of
    /// waiting routines may still point to it.
    struct Frame {
        std::coroutine_handle<promise_type> steps;
        int holders = 0;
        bool isStepping = false;
        uint64_t waitNumber = 0;  ///< number of the current wait; a Waiting with another number is outdated
        RoutineRunner* runner = nullptr;  ///< null unless started
        RoutineOwner* owner = nullptr;
        /// Neighbours in the owner's list. In the list `unused`, only `next` is used.
        Frame *previous = nullptr, *next = nullptr;
        std::vector<std::function<void()>> whenFinished;
    };
    explicit Routine(Frame* frame) : frame(frame) {
        if (frame) ++frame->holders;
    }
    static void End(Frame& frame);

    Frame* frame = nullptr;
    static inline Frame* unused = nullptr;
};

struct Routine::promise_type {
    struct Operation {
        std::function<void(std::function<void()>)> whenDone;
    };
    using Wait = std::variant<NextFrame, EndOfFrame, Seconds, RealSeconds, Until, Routine, Operation>;

    static void* operator new(size_t size) { return BlockPool::Take(size); }
    static void operator delete(void* block, size_t size) { BlockPool::GiveBack(block, size); }

    Routine get_return_object();
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { throw; }
    void await_transform(auto&&) = delete;  ///< forbids co_await: routines use co_yield, even for tasks

    std::suspend_always yield_value(NextFrame value) { return WaitFor(value); }
    std::suspend_always yield_value(EndOfFrame value) { return WaitFor(value); }
    std::suspend_always yield_value(Seconds value) { return WaitFor(value); }
    std::suspend_always yield_value(RealSeconds value) { return WaitFor(value); }
    std::suspend_always yield_value(Until value) { return WaitFor(std::move(value)); }
    /// Waits until another routine has finished. That routine has to be started separately. If it is stopped,
    /// the wait lasts until it is started again and finishes.
    std::suspend_always yield_value(Routine other) { return WaitFor(std::move(other)); }
    /// Waits until a task has ended, successfully or not.
    template <class T>
    std::suspend_always yield_value(Task<T> task) {
        return WaitFor(Operation{[task](std::function<void()> call) { task.WhenDone(std::move(call)); }});
    }

private:
    friend class RoutineRunner;
    template <class Value>
    std::suspend_always WaitFor(Value value) {
        wait = std::move(value);
        return {};
    }
    Wait wait;
};

/// A list of running routines that are stopped together, at the latest by its destructor. Each component has
/// one.
class RoutineOwner {
public:
    RoutineOwner() = default;
    RoutineOwner(const RoutineOwner&) = delete;
    RoutineOwner& operator=(const RoutineOwner&) = delete;
    ~RoutineOwner() { StopAll(); }
    void StopAll();

private:
    friend class RoutineRunner;
    using Frame = Routine::Frame;
    void Add(Frame& frame);
    void Remove(Frame& frame);
    Frame* first = nullptr;  ///< the newest routine; the list keeps its routines alive
};

/// Starts routines and resumes them when their waits end. A wait for time, for a condition or for the next
/// frame ends in the next frame at the earliest. Waits that end at the same time end in the order in which
/// they began. A wait for a task or for another routine ends immediately when the task or that routine ends.
/// If it had already ended when the wait began, the wait ends in the next frame.
class RoutineRunner {
public:
    explicit RoutineRunner(const Clock& clock);

    /// Runs the routine up to its first wait. Returns false if it is already running or has finished. An
    /// exception that the routine throws is logged and ends the routine.
    bool Start(RoutineOwner& owner, Routine routine);
    /// A routine may also stop itself: it then runs on to its next wait and stays there.
    static void Stop(const Routine& routine);

    void ResumeFrame();  ///< ends due waits for NextFrame, Seconds, RealSeconds and Until
    void ResumeEndOfFrame();

private:
    using Frame = Routine::Frame;
    /// An entry in a list of waiting routines. It doesn't keep the routine alive. If IsCurrent() returns
    /// false, the wait has ended or was stopped, and the entry must be skipped.
    struct Waiting {
        Frame* frame;
        uint64_t waitNumber;
    };

    void Step(Frame& frame);
    void Suspend(Frame& frame);
    bool IsCurrent(const Waiting& waiting) const {
        return waiting.frame->waitNumber == waiting.waitNumber && waiting.frame->runner == this;
    }
    void Resume(const Waiting& waiting) {
        if (IsCurrent(waiting) && !waiting.frame->isStepping) Step(*waiting.frame);
    }
    void ResumeAll(std::vector<Waiting>& list, uint64_t lastWait);
    uint64_t LastWaitBeforeFrame();
    void ResumeFulfilled(uint64_t lastWait);
    void ResumeDue(DueQueue<Waiting>& queue, double now, uint64_t lastWait);
    static void Finish(Frame& frame);

    const Clock& clock;
    std::vector<Waiting> nextFrame, endOfFrame, conditions;
    std::vector<Waiting> resuming;  ///< the list that is being resumed; a member to reuse its memory
    DueQueue<Waiting> scaled, real;
    uint64_t waitCount = 0;  ///< number of the newest wait
    uint64_t runningFrame = 0, waitsBeforeFrame = 0;
};

}  // namespace platform
