#pragma once

// Timed sequences, told in order:
//
//     Routine Blink(Lamp& lamp) {
//         while (true) {
//             lamp.Toggle();
//             co_yield Seconds(0.5f);
//         }
//     }
//
// A component starts one with StartRoutine(). See RoutineRunner for when a waiting one goes on.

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
    float value;  ///< of scaled time: stands still while the clock's scale is 0
};
struct RealSeconds {
    explicit RealSeconds(float value) : value(value) {}
    float value;
};
/// Asked at once, then once per frame.
struct Until {
    explicit Until(std::function<bool()> condition) : condition(std::move(condition)) {}
    std::function<bool()> condition;
};

/// A sequence of steps with waits between them. Copies stand for the same one. It does nothing until it is
/// started; stopped, it can be started again and goes on where it stood. When the last copy of a suspended
/// one goes, its local objects are destroyed. Main thread only.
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
    bool IsFinished() const { return !frame || frame->steps.done(); }  ///< ran to its end; also true for none
    bool IsRunning() const { return frame && frame->runner; }  ///< started and neither finished nor stopped
    explicit operator bool() const { return frame != nullptr; }
    friend bool operator==(const Routine& a, const Routine& b) { return a.frame == b.frame; }

private:
    friend class RoutineRunner;
    friend class RoutineOwner;

    /// Used again when a routine has ended, and never freed: whoever waits for a ticket may always look.
    struct Frame {
        std::coroutine_handle<promise_type> steps;
        int holders = 0;
        bool isStepping = false;
        uint64_t ticket = 0;              ///< of the current wait; an older one in some list means nothing
        RoutineRunner* runner = nullptr;  ///< while started
        RoutineOwner* owner = nullptr;
        Frame *previous = nullptr, *next = nullptr;  ///< among the owner's; `next` also among the unused ones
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
    void await_transform(auto&&) = delete;  ///< a routine waits with co_yield, for tasks too

    std::suspend_always yield_value(NextFrame value) { return WaitFor(value); }
    std::suspend_always yield_value(EndOfFrame value) { return WaitFor(value); }
    std::suspend_always yield_value(Seconds value) { return WaitFor(value); }
    std::suspend_always yield_value(RealSeconds value) { return WaitFor(value); }
    std::suspend_always yield_value(Until value) { return WaitFor(std::move(value)); }
    /// Until another routine has ended, which somebody else started.
    std::suspend_always yield_value(Routine other) { return WaitFor(std::move(other)); }
    /// Until an operation has ended, whatever its outcome.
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

/// Who a routine runs for: its end is the routine's end.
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
    Frame* first = nullptr;  ///< the newest; each is held
};

/// Resumes waiting routines. One that yields stays asleep in the frame in which it did; equal waits end in
/// the order in which they began. A routine waiting for another one or for an operation goes on at the very
/// moment that ends, but in the next frame when it had ended before.
class RoutineRunner {
public:
    explicit RoutineRunner(const Clock& clock);

    /// Runs it up to its first wait; false when it runs already or has finished. An exception that it lets
    /// out is logged and ends it.
    bool Start(RoutineOwner& owner, Routine routine);
    /// Safe from inside the routine's own step, which then runs on to its next wait and no further.
    static void Stop(const Routine& routine);

    void ResumeFrame();  ///< next frames, due times, conditions
    void ResumeEndOfFrame();

private:
    using Frame = Routine::Frame;
    /// A routine's entry in a list of waits. It holds nothing: a stopped routine may go at once.
    struct Waiting {
        Frame* frame;
        uint64_t ticket;
    };

    void Step(Frame& frame);
    void Suspend(Frame& frame);
    bool IsCurrent(const Waiting& waiting) const {
        return waiting.frame->ticket == waiting.ticket && waiting.frame->runner == this;
    }
    void Resume(const Waiting& waiting) {
        if (IsCurrent(waiting) && !waiting.frame->isStepping) Step(*waiting.frame);
    }
    void ResumeAll(std::vector<Waiting>& list, uint64_t lastTicket);
    uint64_t LastTicketBeforeFrame();
    void ResumeFulfilled(uint64_t lastTicket);
    void ResumeDue(DueQueue<Waiting>& queue, double now, uint64_t lastTicket);
    static void Finish(Frame& frame);

    const Clock& clock;
    std::vector<Waiting> nextFrame, endOfFrame, conditions;
    std::vector<Waiting> waking;  ///< the list being worked through; kept for its memory
    DueQueue<Waiting> scaled, real;
    uint64_t tickets = 0;
    uint64_t runningFrame = 0, ticketsBeforeFrame = 0;
};

}  // namespace platform
