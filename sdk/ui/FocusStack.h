#pragma once

#include <vector>

#include "sdk/ui/FocusableWindow.h"
#include "sdk/ui/WindowEvents.h"

namespace Veltrane::UI {

/// The windows that take the focus one after the other: the last one has it. A weaker window goes in below
/// the stronger ones, and gets the focus when they have gone.
class FocusStack {
public:
    explicit FocusStack(WindowEvents& events) : events(events) {}

    FocusableWindow* Current() const { return windows.empty() ? nullptr : windows.back(); }
    FocusableWindow* BelowCurrent() const { return windows.size() < 2 ? nullptr : windows.end()[-2]; }
    void Focus(FocusableWindow& window);
    void Unfocus(FocusableWindow& window);  ///< the one below it gets the focus
    void Remove(Window& window);            ///< if it is there; the others hear nothing yet
    void FocusCurrent();                    ///< tells it, unless it knows

    // Focusable windows on their way in or out
    bool IsInTransition() const { return !transitions.empty(); }
    void BeginTransition(const Window& window);
    void EndTransition(const Window& window);
    void EndTransitions(const Window& window);  ///< all that it has begun

private:
    void TellFocused(FocusableWindow& window);
    void TellUnfocused(FocusableWindow& window);

    WindowEvents& events;
    std::vector<FocusableWindow*> windows;
    std::vector<const Window*> transitions;
};

}  // namespace Veltrane::UI
