#pragma once

#include <vector>

#include "sdk/ui/FocusableWindow.h"
#include "sdk/ui/WindowEvents.h"

namespace Veltrane::UI {

/// The stack of focusable windows that are shown. The top one has the focus. A new window is put below
/// windows with a higher HierarchyPower(), and gets the focus when those have been removed.
class FocusStack {
public:
    explicit FocusStack(WindowEvents& events) : events(events) {}

    FocusableWindow* Current() const { return windows.empty() ? nullptr : windows.back(); }
    FocusableWindow* BelowCurrent() const { return windows.size() < 2 ? nullptr : windows.end()[-2]; }
    void Focus(FocusableWindow& window);
    void Unfocus(FocusableWindow& window);  ///< removes the window and focuses the next one
    /// Removes the window, but doesn't focus the next one: call FocusCurrent() later.
    void Remove(Window& window);
    void FocusCurrent();  ///< focuses the top window, unless it is already focused

    /// True while a focusable window shows or hides.
    bool IsInTransition() const { return !transitions.empty(); }
    void BeginTransition(const Window& window);
    void EndTransition(const Window& window);
    void EndTransitions(const Window& window);  ///< ends all transitions of the window

private:
    void NotifyFocused(FocusableWindow& window);
    void NotifyUnfocused(FocusableWindow& window);

    WindowEvents& events;
    std::vector<FocusableWindow*> windows;
    std::vector<const Window*> transitions;
};

}  // namespace Veltrane::UI
