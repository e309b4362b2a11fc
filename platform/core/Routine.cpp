#include "platform/core/Routine.h"

#include <algorithm>

#include "platform/core/EngineLog.h"

namespace platform {

namespace {

constexpr std::string_view ErrorWords = "Error in a routine: ";

/// A condition that throws will never be fulfilled.
bool Ask(const Until& until) {
    bool answer = false;
    RunLogged([&] { answer = until.condition(); }, ErrorWords);
    return answer;
}

}  // namespace

struct Routine::Frame {
    explicit Frame(std::coroutine_handle<promise_type> steps) : steps(steps) {}
    ~Frame() { steps.destroy(); }

    std::coroutine_handle<promise_type> steps;
    RoutineRunner* runner = nullptr;  ///< while started
    RoutineOwner* owner = nullptr;
    uint64_t ticket = 0;  ///< of the current wait; an older one in some list means nothing
    size_t place = 0;     ///< in the owner's list
    bool isStepping = false;
    std::vector<std::function<void()>> whenFinished;
};

/// A routine's place in a list of waits. It holds nothing: a stopped routine may go at once.
struct RoutineRunner::Waiting {
    std::weak_ptr<Frame> frame;
    uint64_t ticket;
};

struct RoutineRunner::Timed {
    double due;
    Waiting waiting;
    bool operator<(const Timed& other) const {
        return due != other.due ? due > other.due : waiting.ticket > other.waiting.ticket;
    }
};

Routine Routine::promise_type::get_return_object() {
    return Routine(std::make_shared<Frame>(std::coroutine_handle<promise_type>::from_promise(*this)));
}

bool Routine::IsFinished() const { return !frame || frame->steps.done(); }
bool Routine::IsRunning() const { return frame && frame->runner; }

void RoutineOwner::Add(const std::shared_ptr<Frame>& frame) {
    frame->place = running.size();
    running.push_back(frame);
}

void RoutineOwner::Remove(const std::shared_ptr<Frame>& frame) {
    auto place = frame->place;
    auto removed = std::move(running[place]);  // let go only when the list is in order again
    running[place] = std::move(running.back());
    if (running[place]) running[place]->place = place;
    running.pop_back();
}

void RoutineOwner::StopAll() {
    auto stopped = std::move(running);
    running.clear();
    for (auto& frame : stopped) frame->runner = nullptr;
}

RoutineRunner::RoutineRunner(const Clock& clock) : clock(clock) {}
RoutineRunner::~RoutineRunner() = default;

bool RoutineRunner::Start(RoutineOwner& owner, Routine routine) {
    auto& frame = routine.frame;
    if (!frame || frame->runner || frame->steps.done()) return false;
    frame->runner = this;
    frame->owner = &owner;
    owner.Add(frame);
    // Started again from inside the step that stopped it: that step is still on its way to the next wait.
    if (!frame->isStepping) Step(frame);
    return true;
}

void RoutineRunner::Stop(const Routine& routine) {
    auto& frame = routine.frame;
    if (!frame || !frame->runner) return;
    frame->runner = nullptr;
    frame->owner->Remove(frame);
}

void RoutineRunner::Step(const std::shared_ptr<Frame>& frame) {
    frame->isStepping = true;
    RunLogged([&] { frame->steps.resume(); }, ErrorWords);
    frame->isStepping = false;
    if (frame->steps.done()) {
        Finish(frame);
    } else if (frame->runner) {
        Suspend(frame);
    }
}

void RoutineRunner::Finish(const std::shared_ptr<Frame>& frame) {
    if (frame->runner) {
        frame->runner = nullptr;
        frame->owner->Remove(frame);
    }
    auto calls = std::move(frame->whenFinished);
    for (auto& call : calls) call();
}

void RoutineRunner::Suspend(const std::shared_ptr<Frame>& frame) {
    LastTicketBeforeFrame();
    frame->ticket = ++tickets;
    Waiting waiting{frame, frame->ticket};
    auto addTimed = [&](std::vector<Timed>& heap, double due) {
        heap.push_back({due, waiting});
        std::push_heap(heap.begin(), heap.end());
    };
    auto& wait = frame->steps.promise().wait;
    if (std::holds_alternative<NextFrame>(wait)) {
        nextFrame.push_back(std::move(waiting));
    } else if (std::holds_alternative<EndOfFrame>(wait)) {
        endOfFrame.push_back(std::move(waiting));
    } else if (auto scaledWait = std::get_if<Seconds>(&wait)) {
        addTimed(scaled, clock.Time() + scaledWait->value);
    } else if (auto realWait = std::get_if<RealSeconds>(&wait)) {
        addTimed(real, clock.UnscaledTime() + realWait->value);
    } else if (auto until = std::get_if<Until>(&wait)) {
        // True at once: there is nothing more to ask, only this frame to sleep through.
        (Ask(*until) ? nextFrame : conditions).push_back(waiting);
    } else if (auto other = std::get_if<Routine>(&wait)) {
        if (other->IsFinished()) {
            nextFrame.push_back(waiting);
        } else {
            other->frame->whenFinished.push_back([this, waiting] { Resume(waiting); });
        }
    } else if (auto operation = std::get_if<Routine::promise_type::Operation>(&wait)) {
        auto isInside = std::make_shared<bool>(true);
        operation->whenDone([this, waiting, isInside] {
            if (*isInside) {
                nextFrame.push_back(waiting);
            } else {
                Resume(waiting);
            }
        });
        *isInside = false;
    }
}

void RoutineRunner::Resume(const Waiting& waiting) {
    auto frame = waiting.frame.lock();
    if (frame && frame->runner == this && frame->ticket == waiting.ticket && !frame->isStepping) Step(frame);
}

void RoutineRunner::ResumeDue(std::vector<Timed>& heap, double now, uint64_t lastTicket) {
    std::vector<Timed> startedNow;
    while (!heap.empty() && heap.front().due <= now) {
        std::pop_heap(heap.begin(), heap.end());
        auto next = std::move(heap.back());
        heap.pop_back();
        if (next.waiting.ticket > lastTicket) {
            startedNow.push_back(std::move(next));
        } else {
            Resume(next.waiting);
        }
    }
    for (auto& timed : startedNow) {
        heap.push_back(std::move(timed));
        std::push_heap(heap.begin(), heap.end());
    }
}

void RoutineRunner::ResumeAll(std::vector<Waiting>& list, uint64_t lastTicket) {
    waking.clear();
    waking.swap(list);
    auto later = std::ranges::upper_bound(waking, lastTicket, {}, &Waiting::ticket);
    list.insert(list.end(), later, waking.end());
    waking.erase(later, waking.end());
    for (auto& waiting : waking) Resume(waiting);
    waking.clear();
}

/// What began to wait after it, be it in a frame callback, sleeps through the running frame.
uint64_t RoutineRunner::LastTicketBeforeFrame() {
    if (runningFrame != clock.Frame()) {
        runningFrame = clock.Frame();
        ticketsBeforeFrame = tickets;
    }
    return ticketsBeforeFrame;
}

void RoutineRunner::ResumeFulfilled(uint64_t lastTicket) {
    waking.clear();
    waking.swap(conditions);
    std::erase_if(waking, [&](const Waiting& waiting) {
        auto frame = waiting.frame.lock();
        if (!frame || frame->runner != this || frame->ticket != waiting.ticket) return true;
        if (waiting.ticket > lastTicket || !Ask(std::get<Until>(frame->steps.promise().wait))) return false;
        Resume(waiting);
        return true;
    });
    // Those still waiting keep their place before any that began to wait meanwhile.
    std::move(conditions.begin(), conditions.end(), std::back_inserter(waking));
    conditions.swap(waking);
    waking.clear();
}

void RoutineRunner::ResumeFrame() {
    auto lastTicket = LastTicketBeforeFrame();
    ResumeAll(nextFrame, lastTicket);
    ResumeDue(scaled, clock.Time() + Clock::Rounding, lastTicket);
    ResumeDue(real, clock.UnscaledTime() + Clock::Rounding, lastTicket);
    if (!conditions.empty()) ResumeFulfilled(lastTicket);
}

void RoutineRunner::ResumeEndOfFrame() { ResumeAll(endOfFrame, tickets); }

}  // namespace platform
