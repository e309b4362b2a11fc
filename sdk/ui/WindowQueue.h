#pragma once

#include <functional>

#include "sdk/host/Worker.h"
#include "sdk/ui/UITask.h"

namespace Veltrane::UI {

/// The queue of requests to show and hide windows. One request runs at a time, until its transition has
/// ended.
class WindowQueue {
public:
    void Add(UIElement& element, const ShowArgs& args);
    void Add(UIElement& element, const HideArgs& args);
    bool HasTasksFor(const UIElement& element) const;
    /// Whether a request to show the element waits in the queue, or runs but hasn't begun to show it.
    bool HasShowOf(const UIElement& element) const;
    bool HasHideOf(const UIElement& element) const;

    /// Keeps further requests from starting until the returned function is called. More calls of that
    /// function do nothing.
    std::function<void()> Hold();
    /// Removes the back history's waiting request to show the window again.
    void CancelReturnOf(const UIElement& element);
    void RemoveTasksFor(const UIElement& element);
    void AbortRunningTaskOf(const UIElement& element);
    void Clear() { worker.ClearTasks(); }

private:
    Work::Worker<UITask> worker;
};

}  // namespace Veltrane::UI
