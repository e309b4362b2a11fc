/*
 * Keeps the standard windows in a vector whose last element is the top, and lets the neighbour of
 * a changing window react. A show enters through TriggerShow and ends in ShowFinished; a hide
 * enters through TriggerHide and ends in HideFinished. They share isInTransition: the first change
 * opens the transition, and the end of a request closes it only when the top window has nothing
 * left to do.
 */
#include "sdk/ui/BackHistory.h"

#include <algorithm>

#include "sdk/json/Exceptions.h"
#include "sdk/log/Log.h"
#include "sdk/ui/WindowQueue.h"

namespace Veltrane::UI {
namespace {

std::string NameOf(const Window* window) { return window ? window->Key() : ""; }

}  // namespace

int BackHistory::PositionOf(const StandardWindow& window) const {
    auto found = std::find(windows.rbegin(), windows.rend(), &window);
    return found == windows.rend() ? -1 : static_cast<int>(found - windows.rbegin());
}

StandardWindow* BackHistory::Add(StandardWindow& window) {
    Log::InfoFormat("[ui] Window {0} -- will be registered in history.", window.Key());
    // Removing it first lets a window that is already in the history move without leaving a
    // duplicate.
    Remove(window);
    if (windows.empty()) {
        windows.push_back(&window);
        return nullptr;
    }
    // Searches from the top for the first window whose power isn't higher. With powers 0, 5, 10
    // from bottom to top, a new 5 goes between 5 and 10.
    auto place = std::find_if(windows.rbegin(), windows.rend(),
                              [&](auto other) { return other->HierarchyPower() <= window.HierarchyPower(); });
    // base() of a reverse iterator points right above the found window. If all powers are higher,
    // the new window goes above the lowest one.
    auto above = place == windows.rend() ? windows.begin() + 1 : place.base();
    // Read before the insert, which may invalidate `above`.
    auto below = *(above - 1);
    windows.insert(above, &window);
    return below;
}

void BackHistory::Remove(const Window& window) {
    std::erase_if(windows, [&](const Window* each) { return each == &window; });
}

void BackHistory::KeepBelow(const IHistoryTrigger& other, StandardWindow& window) {
    auto place = std::ranges::find(windows, &other, [](auto each) -> const IHistoryTrigger* { return each; });
    if (place != windows.end() && PositionOf(window) < 0) windows.insert(place, &window);
}

// Showing and hiding standard windows

void BackHistory::TriggerShow(StandardWindow& window, std::function<void()> continueTransition,
                              std::function<void()> failAction) {
    if (Top() == &window) {
        continueTransition();
        return;
    }
    auto below = Add(window);
    OpenTransition(below, &window);
    if (below) {
        below->ReactOnShowCall(window, std::move(continueTransition), std::move(failAction));
    } else {
        continueTransition();
    }
}

void BackHistory::TriggerHide(StandardWindow& window, const HideCallArgs& args) {
    if (args.TriggerHierarchyEvents && windows.empty()) {
        Exceptions::Throw(std::logic_error(
            "History call trigger was called, but no window is present in history! (call from window: " +
            window.Key() + ")"));
        return;
    }
    if (args.TriggerHierarchyEvents && PositionOf(window) < 0) {
        Exceptions::Throw(
            std::logic_error("History call trigger was called but the window is not present in history(" +
                             window.Key() + ")"));
        return;
    }
    Log::InfoFormat("[ui] Window {0} will hide and unregister from history.", window.Key());
    // The history itself hides a window only to make room for a new top window. The hidden window stays in
    // the history.
    if (args.CallType == CallType::History) return;
    // A window that isn't on top leaves without a transition, and no other window reacts. This
    // also covers an empty history, so pop_back() below has an element to remove.
    if (Top() != &window) {
        Remove(window);
        return;
    }
    windows.pop_back();
    auto next = args.TriggerHierarchyEvents ? Top() : nullptr;
    OpenTransition(&window, next);
    if (next) next->ReactOnHideCall(window);
}

void BackHistory::ShowFinished(StandardWindow& window, const ShowCallArgs& args) {
    Window* from = dynamic_cast<StandardWindow*>(args.CallSourceWindow.Get());
    if (auto below = BelowTop()) from = below;
    CloseTransition(from, &window, &window);
}

void BackHistory::HideFinished(StandardWindow& window) {
    // If the window is already being shown again, its new show must count, so it isn't passed as
    // finished and the transition can stay open.
    CloseTransition(&window, Top(), window.IsBeingShown() ? nullptr : &window);
}

void BackHistory::BringBackTop() {
    if (!Top() || !Top()->IsHidden() || Top()->HasRequestInFlight()) return;
    auto args = std::make_shared<ShowCallArgs>();
    args->CallType = CallType::History;
    Top()->Show(args);
}

// History transitions

void BackHistory::OpenTransition(Window* from, Window* to) {
    // A change during an open transition raises no second start event.
    if (std::exchange(isInTransition, true)) return;
    Log::InfoFormat("[ui] History transition started from '{0}' to '{1}'.", NameOf(from), NameOf(to));
    events.HistoryTransitionWillStart.RaiseLogged(ListenerError, from, to);
}

void BackHistory::CloseTransition(Window* from, Window* to, const Window* finished) {
    auto top = Top();
    auto isComing = top && top != finished && (top->HasRequestInFlight() || queue.HasShowOf(*top));
    // While the top window is still coming, || skips the exchange and the flag stays set, so a
    // later finish can raise the end event.
    if (isComing || !std::exchange(isInTransition, false)) return;
    Log::InfoFormat("[ui] History transition ended from '{0}' to '{1}'.", NameOf(from), NameOf(to));
    events.HistoryTransitionEnded.RaiseLogged(ListenerError, from, to);
}

}  // namespace Veltrane::UI
