/*
 * Wraps requests to show or hide elements in tasks for one worker, and looks up, removes or aborts
 * the tasks of a given element. The lookups share AsRequestOf(), which compares the element by
 * address and then checks the task's type. The running task is examined separately from the
 * waiting ones.
 */
#include "sdk/ui/WindowQueue.h"

#include <algorithm>

namespace Veltrane::UI {
namespace {

/// Returns the task if it has the type `Kind` and is a request of this element. Otherwise, returns null.
template <class Kind>
const Kind* AsRequestOf(const UITask& task, const UIElement& element) {
    return task.TargetElement().Held() == &element ? dynamic_cast<const Kind*>(&task) : nullptr;
}

template <class Kind>
bool Waits(const Work::Worker<UITask>& worker, const UIElement& element) {
    return std::ranges::any_of(worker.Tasks(), [&](auto& task) { return AsRequestOf<Kind>(*task, element); });
}

}  // namespace

void WindowQueue::Add(UIElement& element, const ShowArgs& args) {
    worker.RegisterTask(std::make_shared<UIShowElementTask>(element, args));
}

void WindowQueue::Add(UIElement& element, const HideArgs& args) {
    worker.RegisterTask(std::make_shared<UIHideElementTask>(element, args));
}

bool WindowQueue::HasTasksFor(const UIElement& element) const { return Waits<UITask>(worker, element); }

bool WindowQueue::HasShowOf(const UIElement& element) const {
    auto running = worker.CurrentTask();
    // A running show counts only until the element is showing, so a request that has already taken
    // effect isn't reported as still to come.
    auto isAboutToShow = running && !running->IsFinished() && !element.IsShowing() &&
                         AsRequestOf<UIShowElementTask>(*running, element);
    return isAboutToShow || Waits<UIShowElementTask>(worker, element);
}

bool WindowQueue::HasHideOf(const UIElement& element) const {
    return Waits<UIHideElementTask>(worker, element);
}

std::function<void()> WindowQueue::Hold() {
    worker.Lock();
    return [this, isHeld = std::make_shared<bool>(true)] {
        // Copies of the returned function share this flag, so the worker is unlocked once however
        // many copies are called. It is cleared before Unlock(), so a nested call does nothing.
        // The queue must outlive the function.
        if (std::exchange(*isHeld, false)) worker.Unlock();
    };
}

void WindowQueue::CancelReturnOf(const UIElement& element) {
    worker.RemoveTask([&](const UITask& task) {
        auto show = AsRequestOf<UIShowElementTask>(task, element);
        // Shows with another call type stay in the queue.
        return show && show->Args()->CallType == CallType::History;
    });
}

void WindowQueue::RemoveTasksFor(const UIElement& element) {
    worker.RemoveTask([&](const UITask& task) { return AsRequestOf<UITask>(task, element) != nullptr; });
}

void WindowQueue::AbortRunningTaskOf(const UIElement& element) {
    auto running = worker.CurrentTask();
    if (running && AsRequestOf<UITask>(*running, element)) running->Abort();
}

}  // namespace Veltrane::UI
