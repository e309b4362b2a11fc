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
#include <memory>
#include <variant>
#include <vector>

#include "platform/core/Task.h"

namespace platform {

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
/// one goes, its local objects are destroyed.
class Routine {
public:
    struct promise_type;

    Routine() = default;
    bool IsFinished() const;  ///< ran to its end; also true for none
    bool IsRunning() const;   ///< started and neither finished nor stopped
    explicit operator bool() const { return frame != nullptr; }
    friend bool operator==(const Routine& a, const Routine& b) { return a.frame == b.frame; }

private:
    friend class RoutineRunner;
    friend class RoutineOwner;
    struct Frame;
    explicit Routine(std::shared_ptr<Frame> frame) : frame(std::move(frame)) {}
    std::shared_ptr<Frame> frame;
};

struct Routine::promise_type {
    struct Operation {
        std::function<void(std::function<void()>)> whenDone;
    };
    using Wait = std::variant<NextFrame, EndOfFrame, Seconds, RealSeconds, Until, Routine, Operation>;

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
    bool HasRoutines() const { return !running.empty(); }

private:
    friend class RoutineRunner;
    using Frame = Routine::Frame;
    void Add(const std::shared_ptr<Frame>& frame);
    void Remove(const std::shared_ptr<Frame>& frame);
    std::vector<std::shared_ptr<Frame>> running;  ///< in no order; each frame knows its place
};

/// Resumes waiting routines. One that yields stays asleep in the frame in which it did; equal waits end in
/// the order in which they began. A routine waiting for another one or for an operation goes on at the very
/// moment that ends, but in the next frame when it had ended before.
class RoutineRunner {
public:
    explicit RoutineRunner(const Clock& clock);
    ~RoutineRunner();

    /// Runs it up to its first wait; false when it runs already or has finished. An exception that it lets
    /// out is logged and ends it.
    bool Start(RoutineOwner& owner, Routine routine);
    /// Safe from inside the routine's own step, which then runs on to its next wait and no further.
    static void Stop(const Routine& routine);

    void ResumeFrame();  ///< next frames, due times, conditions
    void ResumeEndOfFrame();

private:
    using Frame = Routine::Frame;
    struct Waiting;
    struct Timed;

    void Step(const std::shared_ptr<Frame>& frame);
    void Suspend(const std::shared_ptr<Frame>& frame);
    void ResumeAll(std::vector<Waiting>& list, uint64_t lastTicket);
    uint64_t LastTicketBeforeFrame();
    void ResumeFulfilled(uint64_t lastTicket);
    void Resume(const Waiting& waiting);
    void ResumeDue(std::vector<Timed>& heap, double now, uint64_t lastTicket);
    static void Finish(const std::shared_ptr<Frame>& frame);

    const Clock& clock;
    std::vector<Waiting> nextFrame, endOfFrame, conditions;
    std::vector<Waiting> waking;      ///< the list being worked through; kept for its memory
    std::vector<Timed> scaled, real;  ///< heaps, the next one due first
    uint64_t tickets = 0;
    uint64_t runningFrame = 0, ticketsBeforeFrame = 0;
};

}  // namespace platform
