/*
 * Keeps focusable windows in a vector ordered by HierarchyPower(), weakest first, so that the back
 * holds the current one. Changes edit the vector first and raise focus events afterwards, so
 * handlers already see the new order. A separate list holds one entry per open transition of a
 * window.
 */
#include "sdk/ui/FocusStack.h"

#include <algorithm>

#include "platform/canvas/ElementGroup.h"
#include "sdk/log/Log.h"
#include "sdk/ui/ModalWindow.h"

namespace Veltrane::UI {

namespace {

/// Whether the window takes input. This is true already during its show transition, when IsEnabled() is still
/// false.
bool TakesInput(const Window& window) {
    auto group = window.Find<platform::ElementGroup>();
    return window.IsEnabled() || (group && group->BlocksTouches());
}

}  // namespace

void FocusStack::Focus(FocusableWindow& window) {
    auto previous = Current();
    // A weaker window goes below the current one, which then keeps the focus and isn't notified.
    if (previous && window.HierarchyPower() < previous->HierarchyPower()) previous = nullptr;
    std::erase(windows, &window);
    // Searches from the back for a window of equal or lower power, and base() is the place right
    // after it. With powers 2, 2, 4, a new 2 goes to index 2, below the 4. If no such window
    // exists, it goes to the front.
    auto place = std::find_if(windows.rbegin(), windows.rend(),
                              [&](auto other) { return other->HierarchyPower() <= window.HierarchyPower(); });
    windows.insert(place.base(), &window);
    if (previous && previous != &window) NotifyUnfocused(*previous);
    FocusCurrent();
}

void FocusStack::Unfocus(FocusableWindow& window) {
    // Must be read before the erase, which changes Current().
    auto hadFocus = Current() == &window;
    if (std::erase(windows, &window) == 0) {
        Log::WarningFormat(
            "[ui] Window {0} send a request to un-focus itself, but it is not present in the focus queue",
            window.Key());
        return;
    }
    if (!hadFocus) return;
    NotifyUnfocused(window);
    FocusCurrent();
}

void FocusStack::Remove(Window& window) {
    auto place = std::ranges::find(windows, &window, [](auto each) -> Window* { return each; });
    if (place == windows.end()) return;
    auto& removed = **place;
    windows.erase(place);
    if (removed.IsFocused()) NotifyUnfocused(removed);
}

void FocusStack::FocusCurrent() {
    auto current = Current();
    if (current && !current->IsFocused()) NotifyFocused(*current);
}

void FocusStack::NotifyFocused(FocusableWindow& window) {
    window.Focus();
    events.WindowFocused.RaiseLogged(ListenerError, window);
}

void FocusStack::NotifyUnfocused(FocusableWindow& window) {
    window.Unfocus();
    events.WindowUnfocused.RaiseLogged(ListenerError, window);
    // Checked after the event, because a handler may have focused the window again. A modal window
    // that stays on the screen without the focus is disabled.
    auto isLocked = dynamic_cast<ModalWindow*>(&window) && !window.IsFocused();
    if (isLocked && !window.IsHidden() && TakesInput(window)) {
        window.Disable(std::make_shared<DisableCallArgs>());
    }
}

void FocusStack::BeginTransition(const Window& window) {
    if (!dynamic_cast<const FocusableWindow*>(&window) || !window.HasRequestInFlight()) return;
    Log::Info("[ui] Focus transition started.");
    transitions.push_back(&window);
}

void FocusStack::EndTransition(const Window& window) {
    auto open = std::ranges::find(transitions, &window);
    if (open == transitions.end()) return;
    Log::Info("[ui] Focus transition ended.");
    transitions.erase(open);
}

void FocusStack::EndTransitions(const Window& window) {
    // The count is taken up front, because each call erases just one entry.
    for (auto open = std::ranges::count(transitions, &window); open > 0; --open) EndTransition(window);
}

}  // namespace Veltrane::UI
