#pragma once

#include <vector>

#include "sdk/ui/StandardWindow.h"
#include "sdk/ui/WindowEvents.h"

namespace Veltrane::UI {

class WindowQueue;

/// What the back key returns to. Only the top is visible; those below wait hidden for their return, which
/// begins when the top hides.
///
/// One transition leads from a top that stands to the next that does, however many windows come between.
class BackHistory {
public:
    BackHistory(const WindowQueue& queue, WindowEvents& events) : queue(queue), events(events) {}

    bool IsInTransition() const { return isInTransition; }

    StandardWindow* Top() const { return windows.empty() ? nullptr : windows.back(); }
    StandardWindow* BelowTop() const { return windows.size() < 2 ? nullptr : windows.end()[-2]; }
    std::vector<Window*> Windows() const { return {windows.begin(), windows.end()}; }  ///< bottom to top
    int PositionOf(const StandardWindow& window) const;  ///< from the top; -1 when absent

    StandardWindow* Add(StandardWindow& window);  ///< returns the one that it was placed above
    void Remove(const Window& window);
    void Rebuild(StandardWindow& window) { windows = {&window}; }  ///< it is the only one then
    /// Its show was overtaken by that of the other one: it comes when that one goes.
    void KeepBelow(const IHistoryTrigger& other, StandardWindow& window);

    // Steps of standard windows
    void TriggerShow(StandardWindow& window, std::function<void()> continueTransition,
                     std::function<void()> failAction);
    void TriggerHide(StandardWindow& window, const HideCallArgs& args);
    void ShowFinished(StandardWindow& window, const ShowCallArgs& args);
    void HideFinished(StandardWindow& window);
    void BringBackTop();  ///< when it is hidden, and nobody is to come any more

    /// Unless the top has still to come; `finished` is the one that comes no more.
    void CloseTransition(Window* from, Window* to, const Window* finished = nullptr);

private:
    void OpenTransition(Window* from, Window* to);

    const WindowQueue& queue;
    WindowEvents& events;
    std::vector<StandardWindow*> windows;
    bool isInTransition = false;
};

}  // namespace Veltrane::UI
