#include "platform/core/Routine.h"

#include <algorithm>

#include "platform/core/EngineLog.h"

namespace platform {

namespace {

constexpr std::string_view ErrorWords = "Error in a routine: ";

/// Returns whether the condition is true. If the condition throws, returns false. Only its first exception is
/// logged, because it is checked in every frame.
bool Ask(Until& until) {
    try {
        return until.condition();
    } catch (...) {
        EngineLog::CaughtError(ErrorWords);
    }
    until.condition = [condition = std::move(until.condition)] {
        try {
            return condition();
        } catch (...) {
            return false;
        }
    };
    return false;
}

}  // namespace

Routine Routine::promise_type::get_return_object() {
    auto frame = unused ? std::exchange(unused, unused->next) : new Frame;
    frame->next = nullptr;
    frame->steps = std::coroutine_handle<promise_type>::from_promise(*this);
    return Routine(frame);
}

void Routine::End(Frame& frame) {
    frame.waitNumber = 0;
    frame.steps.destroy();
    frame.whenFinished.clear();
    frame.next = std::exchange(unused, &frame);
}

void RoutineOwner::Add(Frame& frame) {
    ++frame.holders;
    frame.owner = this;
    frame.next = std::exchange(first, &frame);
    if (frame.next) frame.next->previous = &frame;
}

void RoutineOwner::Remove(Frame& frame) {
    (frame.previous ? frame.previous->next : first) = frame.next;
    if (frame.next) frame.next->previous = frame.previous;
    frame.previous = frame.next = nullptr;
    --frame.holders;
}

void RoutineOwner::StopAll() {
    // Destroy the routines only after all are stopped: the destructors of their local variables may run any
    // code, which could otherwise change the list during this loop.
    std::vector<Routine> stopped;
    while (first) {
        stopped.push_back(Routine(first));
        RoutineRunner::Stop(stopped.back());
    }
}

RoutineRunner::RoutineRunner(const Clock& clock) : clock(clock) {}

bool RoutineRunner::Start(RoutineOwner& owner, Routine routine) {
    auto frame = routine.frame;
    if (!frame || frame->runner || frame->steps.done()) return false;
    frame->runner = this;
    owner.Add(*frame);
    // A routine may stop and restart itself. Its code is running at this moment, so it must not be resumed.
    if (!frame->isStepping) Step(*frame);
    return true;
}

/// Removes the routine from its owner's list. This doesn't destroy it, because the caller has a handle to it.
void RoutineRunner::Stop(const Routine& routine) {
    if (!routine.IsRunning()) return;
    routine.frame->runner = nullptr;
    routine.frame->owner->Remove(*routine.frame);
}

void RoutineRunner::Step(Frame& frame) {
    Routine held(&frame);
    frame.isStepping = true;
    RunLogged([&] { frame.steps.resume(); }, ErrorWords);
    frame.isStepping = false;
    if (frame.steps.done()) {
        Finish(frame);
    } else if (frame.runner) {
        Suspend(frame);
    }
}

void RoutineRunner::Finish(Frame& frame) {
    if (frame.runner) {
        frame.runner = nullptr;
        frame.owner->Remove(frame);
    }
    if (frame.whenFinished.empty()) return;
    auto calls = std::move(frame.whenFinished);
    for (auto& call : calls) call();
}

void RoutineRunner::Suspend(Frame& frame) {
    LastWaitBeforeFrame();
    frame.waitNumber = ++waitCount;
    Waiting waiting{&frame, frame.waitNumber};
    auto& wait = frame.steps.promise().wait;
    if (std::holds_alternative<NextFrame>(wait)) {
        nextFrame.push_back(waiting);
    } else if (std::holds_alternative<EndOfFrame>(wait)) {
        endOfFrame.push_back(waiting);
    } else if (auto scaledWait = std::get_if<Seconds>(&wait)) {
        scaled.Add(clock.Time() + scaledWait->value, waiting);
    } else if (auto realWait = std::get_if<RealSeconds>(&wait)) {
        real.Add(clock.UnscaledTime() + realWait->value, waiting);
    } else if (auto until = std::get_if<Until>(&wait)) {
        // If the condition is already true, only wait for the next frame.
        (Ask(*until) ? nextFrame : conditions).push_back(waiting);
    } else if (auto other = std::get_if<Routine>(&wait)) {
        if (other->IsFinished()) {
            nextFrame.push_back(waiting);
        } else {
            other->frame->whenFinished.push_back([this, waiting] { Resume(waiting); });
        }
    } else if (auto operation = std::get_if<Routine::promise_type::Operation>(&wait)) {
        // `isInside` is true while whenDone() runs. If the task has already ended, whenDone() runs the lambda
        // at once. The routine must then wait for the next frame.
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

void RoutineRunner::ResumeDue(DueQueue<Waiting>& queue, double now, uint64_t lastWait) {
    auto isOlder = [=](const Waiting& waiting) { return waiting.waitNumber <= lastWait; };
    while (auto waiting = queue.TakeDue(now, isOlder)) Resume(*waiting);
}

void RoutineRunner::ResumeAll(std::vector<Waiting>& list, uint64_t lastWait) {
    resuming.clear();
    resuming.swap(list);
    auto later = std::ranges::upper_bound(resuming, lastWait, {}, &Waiting::waitNumber);
    list.insert(list.end(), later, resuming.end());
    resuming.erase(later, resuming.end());
    for (auto& waiting : resuming) Resume(waiting);
    resuming.clear();
}

/// The number of the last wait that began before the current frame. Later waits don't end in this frame.
uint64_t RoutineRunner::LastWaitBeforeFrame() {
    if (runningFrame != clock.Frame()) {
        runningFrame = clock.Frame();
        waitsBeforeFrame = waitCount;
    }
    return waitsBeforeFrame;
}

void RoutineRunner::ResumeFulfilled(uint64_t lastWait) {
    resuming.clear();
    resuming.swap(conditions);
    std::erase_if(resuming, [&](const Waiting& waiting) {
        if (!IsCurrent(waiting)) return true;
        if (waiting.waitNumber > lastWait || !Ask(std::get<Until>(waiting.frame->steps.promise().wait))) {
            return false;
        }
        Resume(waiting);
        return true;
    });
    // `resuming` now holds the routines that still wait, and `conditions` those that began to wait in the
    // loop above. Join the lists, older waits first, because waits end in the order in which they began.
    std::move(conditions.begin(), conditions.end(), std::back_inserter(resuming));
    conditions.swap(resuming);
    resuming.clear();
}

void RoutineRunner::ResumeFrame() {
    auto lastWait = LastWaitBeforeFrame();
    ResumeAll(nextFrame, lastWait);
    ResumeDue(scaled, clock.Time() + Clock::Rounding, lastWait);
    ResumeDue(real, clock.UnscaledTime() + Clock::Rounding, lastWait);
    if (!conditions.empty()) ResumeFulfilled(lastWait);
}

void RoutineRunner::ResumeEndOfFrame() { ResumeAll(endOfFrame, waitCount); }

}  // namespace platform
