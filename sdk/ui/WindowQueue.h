#pragma once

#include <functional>

#include "sdk/host/Worker.h"
#include "sdk/ui/UITask.h"

namespace Veltrane::UI {

/// Requests to windows that wait for their turn: one runs at a time, until its transition has ended.
class WindowQueue {
public:
    void Add(UIElement& element, const ShowArgs& args);
    void Add(UIElement& element, const HideArgs& args);
    bool HasTasksFor(const UIElement& element) const;
    bool HasShowOf(const UIElement& element) const;  ///< waiting, or on its way to its first step
    bool HasHideOf(const UIElement& element) const;

    /// Nothing new begins until the returned function is called; further calls do nothing.
    std::function<void()> Hold();
    /// Takes back the show by which the window would return to the top of the history.
    void CancelReturnOf(const UIElement& element);
    void RemoveTasksFor(const UIElement& element);
    void AbortRunningTaskOf(const UIElement& element);
    void Clear() { worker.ClearTasks(); }

private:
    Work::Worker<UITask> worker;
};

}  // namespace Veltrane::UI
