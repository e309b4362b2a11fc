#pragma once

#include <vector>

#include "sdk/ui/StandardWindow.h"
#include "sdk/ui/WindowEvents.h"

namespace Veltrane::UI {

class WindowQueue;

/// The stack of standard windows through which the back key returns. Only the top window is visible. When it
/// hides, the window below it is shown again.
///
/// A history transition lasts from one fully visible top window to the next. During the transition, the top
/// window may change several times.
class BackHistory {
public:
    BackHistory(const WindowQueue& queue, WindowEvents& events) : queue(queue), events(events) {}

    bool IsInTransition() const { return isInTransition; }

    StandardWindow* Top() const { return windows.empty() ? nullptr : windows.back(); }
    StandardWindow* BelowTop() const { return windows.size() < 2 ? nullptr : windows.end()[-2]; }
    std::vector<Window*> Windows() const { return {windows.begin(), windows.end()}; }  ///< bottom to top
    /// 0 for the top window, -1 if the window isn't in the history.
    int PositionOf(const StandardWindow& window) const;

    /// Puts the window on top, but below windows with a higher HierarchyPower(). It never becomes the lowest
    /// one unless the history is empty. Returns the window right below it, or null.
    StandardWindow* Add(StandardWindow& window);
    void Remove(const Window& window);
    void Rebuild(StandardWindow& window) { windows = {&window}; }  ///< removes all other windows
    /// Puts `window` right below `other`, so that it is shown when `other` hides. For a window whose show was
    /// interrupted by the show of `other`.
    void KeepBelow(const IHistoryTrigger& other, StandardWindow& window);

    // Called by StandardWindow while it shows or hides
    void TriggerShow(StandardWindow& window, std::function<void()> continueTransition,
                     std::function<void()> failAction);
    void TriggerHide(StandardWindow& window, const HideCallArgs& args);
    void ShowFinished(StandardWindow& window, const ShowCallArgs& args);
    void HideFinished(StandardWindow& window);
    void BringBackTop();  ///< shows the top window if it is hidden and has no request in flight

    /// Ends the history transition, unless the top window has a running request or a show that waits in the
    /// queue. Pass the window whose request is just ending as `finished`: its requests are ignored.
    void CloseTransition(Window* from, Window* to, const Window* finished = nullptr);

private:
    void OpenTransition(Window* from, Window* to);

    const WindowQueue& queue;
    WindowEvents& events;
    std::vector<StandardWindow*> windows;
    bool isInTransition = false;
};

}  // namespace Veltrane::UI
