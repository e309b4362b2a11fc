#include "sdk/ui/Hierarchy.h"

// Three stacks and a queue.
//
//   requests   Show()/Hide() ─▶ commandWorker: one at a time, in order. One that skips the queue runs at
//              once; so does one that cuts its element's own opposite transition, and the queue then waits
//   next       what its listeners ask of an element in the middle of a step comes right after that step
//   focus      the last of focusStack; a weaker window goes in below the stronger ones
//   history    standard windows; only the top is visible, those below wait hidden for their return
//   visible    back to front by render layer, then offset, then by who showed last
//
//   who          power  layer  history  locks others
//   Hud            1    1,3,5     -          -
//   Free           2      2       -          -
//   Standard       2      2      yes         -
//   Modal          4      4       -         yes

#include <algorithm>

#include "platform/device/Screen.h"
#include "sdk/json/Exceptions.h"
#include "sdk/log/Log.h"
#include "sdk/ui/WindowsPools.h"

namespace Veltrane::UI {
namespace {

template <class T, class U>
bool Take(std::vector<T*>& from, const U* what) {
    return std::erase(from, what) > 0;
}

template <class T>
T* LastOf(const std::vector<T*>& list) {
    return list.empty() ? nullptr : list.back();
}

/// The task as one of the kind, when it is that and asks for something of the element.
template <class Kind>
const Kind* AsRequestOf(const UITask& task, const UIElement& element) {
    return task.TargetElement().Held() == &element ? dynamic_cast<const Kind*>(&task) : nullptr;
}

bool RendersAbove(const Window& a, const Window& b) {
    return a.RenderLayer() != b.RenderLayer() ? a.RenderLayer() > b.RenderLayer()
                                              : a.RenderOffset() > b.RenderOffset();
}

}  // namespace

Hierarchy::Hierarchy(IWindowsPools& pools, UIConfigNode& config) : pools(pools), config(config) {
    sceneUnloaded = World::Current().SceneUnloaded.Add(this, &Hierarchy::OnSceneUnloaded);
    screenChanged = Screen::Current().Changed.Add(this, &Hierarchy::OnScreenChanged);
}

Hierarchy::~Hierarchy() {
    for (auto [key, window] : windows) window.Held()->SetHierarchy(nullptr);
    commandWorker.ClearTasks();
    // What still waits for the end of a request would find nothing here later.
    for (auto [key, window] : windows) window.Held()->FailRequestsInFlight();
}

// Registry

bool Hierarchy::IsValidWindowKey(const std::string& key) const {
    if (key.empty()) {
        Log::Error("[ui] A window key is null or empty.");
        return false;
    }
    if (!GetWindow(key)) return true;
    Log::ErrorFormat("[ui] A window with key {0} is already registered in hierarchy.", key);
    return false;
}

void Hierarchy::AddWindow(Window& window) {
    Validate();
    windows.Add(window.Key(), Ref<Window>(&window));
    window.keyRefiled =
        window.KeyChanged().Add([this, &window](const std::string& oldKey, const std::string& newKey) {
            if (GetWindow(oldKey) != &window) return;
            windows.Remove(oldKey);
            windows.Add(newKey, Ref<Window>(&window));
        });
}

Window* Hierarchy::GetWindow(std::string_view key) const {
    auto found = windows.Find(key);
    return found ? found->Get() : nullptr;
}

std::vector<Window*> Hierarchy::GetWindows() const {
    std::vector<Window*> all;
    for (auto [key, window] : windows) {
        if (window) all.push_back(window.Get());
    }
    return all;
}

/// First it is cut off, so that nothing that hears of its end can bring it back. What it had under way fails
/// then: that may hold the queue.
void Hierarchy::RemoveWindow(const std::string& key) {
    auto found = windows.Find(key);
    if (!found) return;
    auto held = *found;
    auto& window = *held.Held();
    windows.Remove(key);
    window.keyRefiled.Disconnect();
    window.SetHierarchy(nullptr);
    auto isForWindow = [&](const UITask& task) { return AsRequestOf<UITask>(task, window) != nullptr; };
    commandWorker.RemoveTask(isForWindow);
    TakeOffScreen(window);
    window.FailRequestsInFlight();
    if (auto running = commandWorker.CurrentTask(); running && isForWindow(*running)) running->Abort();
    for (auto open = std::ranges::count(focusTransitions, &window); open > 0; --open) ShowOrHideEnded(window);
    Leave(window);
    window.TryDeinitialize();
    CloseHistoryTransition(&window, TopHistoryWindow());
}

void Hierarchy::TakeOffScreen(Window& window) {
    Take(visibleWindows, &window);
    RemoveWindowInternal(window);
}

void Hierarchy::Leave(Window& window) {
    if (auto& hide = window.HideInFlight()) hide->TriggerHierarchyEvents = false;  // that is done herewith
    Take(history, &window);
    auto isGoing = window.HasRequestInFlight();  // and stays where it is until it has gone
    if (!isGoing) TakeOffScreen(window);
    auto focusable = dynamic_cast<FocusableWindow*>(&window);
    if (Take(focusStack, &window) && focusable->IsFocused()) UnfocusWindow(*focusable);
    if (auto modal = dynamic_cast<ModalWindow*>(&window); modal && !isGoing) Unlock(*modal);
    FocusTopIfNeeded();
}

/// A window that was destroyed before it ever ran could not say so.
void Hierarchy::Validate() {
    std::vector<std::string> keys;
    for (auto [key, window] : windows) {
        if (!window) keys.push_back(key);
    }
    for (auto& key : keys) RemoveWindow(key);
}

void Hierarchy::OnSceneUnloaded(const SceneHandle& scene) {
    Validate();
    std::vector<std::string> keys;
    for (auto [key, window] : windows) {
        if (window.Held()->SourceScene() == scene->Name()) keys.push_back(key);
    }
    for (auto& key : keys) {
        auto found = windows.Find(key);
        if (!found) continue;  // went with another one
        auto window = *found;
        window.Held()->SetSourceScene("");
        if (window && UnloadWindow) {
            UnloadWindow(*window);
        } else {
            RemoveWindow(key);
        }
    }
}

void Hierarchy::OnScreenChanged() {
    FitCanvases();
    for (auto window : GetWindows()) window->StretchToScreen();
}

// Queue

bool Hierarchy::HasTasksForElement(const UIElement& element) const {
    return std::ranges::any_of(commandWorker.Tasks(),
                               [&](auto& task) { return AsRequestOf<UITask>(*task, element); });
}

bool Hierarchy::HasShowRequest(const UIElement& element) const {
    auto running = commandWorker.CurrentTask();
    if (running && !running->IsFinished() && !element.IsShowing() &&
        AsRequestOf<UIShowElementTask>(*running, element))
        return true;
    return std::ranges::any_of(commandWorker.Tasks(),
                               [&](auto& task) { return AsRequestOf<UIShowElementTask>(*task, element); });
}

bool Hierarchy::HasHideRequest(const UIElement& element) const {
    return std::ranges::any_of(commandWorker.Tasks(),
                               [&](auto& task) { return AsRequestOf<UIHideElementTask>(*task, element); });
}

void Hierarchy::CreateShowRequest(UIElement& element, const ShowArgs& args) {
    commandWorker.RegisterTask(std::make_shared<UIShowElementTask>(element, args));
}

void Hierarchy::CreateHideRequest(UIElement& element, const HideArgs& args) {
    commandWorker.RegisterTask(std::make_shared<UIHideElementTask>(element, args));
}

void Hierarchy::CancelReturn(const StandardWindow& window) {
    commandWorker.RemoveTask([&](const UITask& task) {
        auto show = AsRequestOf<UIShowElementTask>(task, window);
        return show && show->Args()->CallType == CallType::History;
    });
}

std::function<void()> Hierarchy::HoldQueue() {
    commandWorker.Lock();
    return [this, isHeld = std::make_shared<bool>(true)] {
        if (std::exchange(*isHeld, false)) commandWorker.Unlock();
    };
}

// Focus

FocusableWindow* Hierarchy::CurrentFocusedWindow() const { return LastOf(focusStack); }

void Hierarchy::Focus(FocusableWindow& window) {
    auto previous = CurrentFocusedWindow();
    if (previous && window.HierarchyPower() < previous->HierarchyPower()) previous = nullptr;
    Take(focusStack, &window);
    auto place = std::find_if(focusStack.rbegin(), focusStack.rend(),
                              [&](auto other) { return other->HierarchyPower() <= window.HierarchyPower(); });
    focusStack.insert(place.base(), &window);
    if (previous && previous != &window) UnfocusWindow(*previous);
    FocusTopIfNeeded();
}

void Hierarchy::Unfocus(FocusableWindow& window) {
    auto wasTop = CurrentFocusedWindow() == &window;
    if (!Take(focusStack, &window)) {
        Log::WarningFormat(
            "[ui] Window {0} send a request to un-focus itself, but it is not present in the focus queue",
            window.Key());
        return;
    }
    if (!wasTop) return;
    UnfocusWindow(window);
    FocusTopIfNeeded();
}

void Hierarchy::FocusWindow(FocusableWindow& window) {
    window.Focus();
    WindowFocused.Raise(window);
}

void Hierarchy::UnfocusWindow(FocusableWindow& window) {
    window.Unfocus();
    WindowUnfocused.Raise(window);
    // Of several modal windows only the one on top takes input.
    if (dynamic_cast<ModalWindow*>(&window) && !window.IsFocused()) window.Disable();
}

void Hierarchy::FocusTopIfNeeded() {
    auto top = CurrentFocusedWindow();
    if (top && !top->IsFocused()) FocusWindow(*top);
}

Window* Hierarchy::HideCurrentFocusedWindow() {
    auto below = [](auto& stack) -> Window* { return stack.size() < 2 ? nullptr : stack[stack.size() - 2]; };
    auto focused = CurrentFocusedWindow();
    auto isHistoryTop = focused && focused == TopHistoryWindow() && history.size() >= 2;
    auto next = isHistoryTop ? below(history) : below(focusStack);
    if (focused) focused->Hide();
    return next;
}

// Render order

void Hierarchy::UpdateRenderQueue(Window& window) {
    Take(visibleWindows, &window);
    auto place = std::find_if(visibleWindows.begin(), visibleWindows.end(),
                              [&](auto other) { return RendersAbove(*other, window); });
    auto index = static_cast<int>(place - visibleWindows.begin());
    visibleWindows.insert(place, &window);
    SortWindow(window, index);
}

void Hierarchy::PlaceAbove(const Window* below, Window& window) {
    auto& object = window.Owner();
    auto lower = below ? below->Owner().PlaceAmongSiblings() : -1;
    // Coming from further down, it makes the other one sink by one.
    object.SetPlaceAmongSiblings(object.PlaceAmongSiblings() < lower ? lower : lower + 1);
}

void Hierarchy::RemoveVisibleWindow(const Window& window) { Take(visibleWindows, &window); }

// Notices

void Hierarchy::NotifyWindowWillShow(Window& window) {
    WindowWillShow.Raise(window);
    BeginFocusTransition(window);
}

void Hierarchy::NotifyWindowWillHide(Window& window) {
    WindowWillHide.Raise(window);
    BeginFocusTransition(window);
}

void Hierarchy::BeginFocusTransition(Window& window) {
    if (!dynamic_cast<FocusableWindow*>(&window) || !window.HasRequestInFlight()) return;
    Log::Info("[ui] Focus transition started.");
    focusTransitions.push_back(&window);
}

void Hierarchy::ShowOrHideEnded(Window& window) {
    auto open = std::ranges::find(focusTransitions, &window);
    if (open == focusTransitions.end()) return;
    Log::Info("[ui] Focus transition ended.");
    focusTransitions.erase(open);
}

void Hierarchy::WindowWasHidden(Window& window) { WindowHidden.Raise(window); }

// Modal lock

void Hierarchy::Lock(ModalWindow& window) {
    auto isFirst = !IsLockedByModal();
    // Shown again during its hide, it still holds the lock.
    if (!std::exchange(window.holdsLock, true)) modalWindows.Raise();
    if (isFirst) {
        Log::Info("[ui] Locked.");
        TellVisible([this](Window& visible) {
            auto args = std::make_shared<DisableCallArgs>();
            args->CallType = EnableCallType::UiLock;
            if (IsLockedByModal()) visible.Disable(args);
        });
    }
    if (!window.holdsLock) return;  // taken away by who heard of it
    if (auto modal = dynamic_cast<ModalWindow*>(CurrentFocusedWindow())) modal->Disable();
}

void Hierarchy::Unlock(ModalWindow& window) {
    if (!std::exchange(window.holdsLock, false)) return;
    modalWindows.Release();
    if (!IsLockedByModal()) {
        Log::Info("[ui] Unlocked.");
        TellVisible([](Window& visible) {
            auto args = std::make_shared<EnableCallArgs>();
            args->CallType = EnableCallType::UiLock;
            visible.Enable(args);
        });
    }
    if (auto modal = dynamic_cast<ModalWindow*>(CurrentFocusedWindow())) modal->Enable();
}

/// Those that are there now and still are when their turn comes.
void Hierarchy::TellVisible(const std::function<void(Window&)>& tell) {
    for (auto window : std::vector(visibleWindows)) {
        auto isThere = std::ranges::find(visibleWindows, window) != visibleWindows.end();
        if (isThere && !window->IsHidden()) tell(*window);
    }
}

// Back history

StandardWindow* Hierarchy::TopHistoryWindow() const { return LastOf(history); }
std::vector<Window*> Hierarchy::WindowsHistory() const { return {history.begin(), history.end()}; }

int Hierarchy::GetHistoryPosition(const StandardWindow& window) const {
    auto found = std::find(history.rbegin(), history.rend(), &window);
    return found == history.rend() ? -1 : static_cast<int>(found - history.rbegin());
}

StandardWindow* Hierarchy::AddWindowToHistory(StandardWindow& window) {
    Log::InfoFormat("[ui] Window {0} -- will be registered in history.", window.Key());
    Take(history, &window);
    if (history.empty()) {
        history.push_back(&window);
        return nullptr;
    }
    auto place = std::find_if(history.rbegin(), history.rend(),
                              [&](auto other) { return other->HierarchyPower() <= window.HierarchyPower(); });
    auto above = place == history.rend() ? history.begin() + 1 : place.base();
    auto below = *(above - 1);
    history.insert(above, &window);
    return below;
}

void Hierarchy::RemoveWindowFromHistory(const StandardWindow& window) { Take(history, &window); }

/// Its show was overtaken: it comes when the one above goes.
void Hierarchy::KeepInHistoryBelow(const IHistoryTrigger& above, StandardWindow& window) {
    auto place = std::ranges::find(history, &above, [](auto each) -> const IHistoryTrigger* { return each; });
    if (place != history.end() && GetHistoryPosition(window) < 0) history.insert(place, &window);
}

void Hierarchy::RebuildWindowHistory(StandardWindow& window) { history = {&window}; }

void Hierarchy::RegisterHistoryTriggerShow(StandardWindow& window, std::function<void()> continueTransition,
                                           std::function<void()> failAction) {
    if (TopHistoryWindow() == &window) {
        continueTransition();
        return;
    }
    auto below = AddWindowToHistory(window);
    OpenHistoryTransition(below, &window);
    if (below) {
        below->ReactOnShowCall(window, std::move(continueTransition), std::move(failAction));
    } else {
        continueTransition();
    }
}

void Hierarchy::HistoryTriggerHide(StandardWindow& window, const HideCallArgs& args) {
    if (args.TriggerHierarchyEvents && history.empty()) {
        Exceptions::Throw(std::logic_error(
            "History call trigger was called, but no window is present in history! (call from window: " +
            window.Key() + ")"));
        return;
    }
    if (args.TriggerHierarchyEvents && GetHistoryPosition(window) < 0) {
        Exceptions::Throw(
            std::logic_error("History call trigger was called but the window is not present in history(" +
                             window.Key() + ")"));
        return;
    }
    Log::InfoFormat("[ui] Window {0} will hide and unregister from history.", window.Key());
    if (TopHistoryWindow() != &window) {
        if (args.CallType != CallType::History) RemoveWindowFromHistory(window);
        return;
    }
    history.pop_back();
    auto next = args.TriggerHierarchyEvents ? TopHistoryWindow() : nullptr;
    OpenHistoryTransition(&window, next);
    if (next) next->ReactOnHideCall(window);
}

void Hierarchy::ShowTransitionFinished(StandardWindow& window, const ShowCallArgs& args) {
    Window* from = dynamic_cast<StandardWindow*>(args.CallSourceWindow.Get());
    if (history.size() >= 2) from = history[history.size() - 2];
    CloseHistoryTransition(from, &window, &window);
}

void Hierarchy::HideTransitionFinished(StandardWindow& window) {
    CloseHistoryTransition(&window, TopHistoryWindow(), window.IsBeingShown() ? nullptr : &window);
}

void Hierarchy::OpenHistoryTransition(Window* from, Window* to) {
    if (std::exchange(isHistoryInTransition, true)) return;
    Log::InfoFormat("[ui] History transition started from '{0}' to '{1}'.", NameOf(from), NameOf(to));
    HistoryTransitionWillStart.Raise(from, to);
}

/// Whatever began meanwhile, it is over when the top stands, or when none is to come.
void Hierarchy::CloseHistoryTransition(Window* from, Window* to, const Window* finished) {
    auto top = TopHistoryWindow();
    auto isComing = top && top != finished && (top->HasRequestInFlight() || HasShowRequest(*top));
    if (isComing || !std::exchange(isHistoryInTransition, false)) return;
    Log::InfoFormat("[ui] History transition ended from '{0}' to '{1}'.", NameOf(from), NameOf(to));
    HistoryTransitionEnded.Raise(from, to);
}

std::string Hierarchy::NameOf(const Window* window) { return window ? window->Key() : ""; }

// Drop

void Hierarchy::DropWindow(Window& window) {
    ++openDrops;
    auto finish = [this, dropped = Ref<Window>(&window), release = HoldQueue()] {
        if (dropped && !dropped->IsShowing()) Leave(*dropped);
        release();
        if (--openDrops == 0) RestoreTop();
    };
    if (window.IsAboutToShow()) window.FailRequestsInFlight();
    if (window.IsShowing() || window.IsVisible()) {
        window.DropInternal(finish);
    } else {
        finish();
    }
}

void Hierarchy::RestoreTop() {
    if (auto top = TopHistoryWindow()) {
        if (top->IsHidden()) {
            top->Show();
        } else if (top->IsVisible() && top->IsDisabled()) {
            top->Enable();
        }
    }
    CloseHistoryTransition(nullptr, TopHistoryWindow());
    FocusTopIfNeeded();
}

void Hierarchy::DropWindowsFromGroup(const std::string& groupKey) {
    std::vector<std::string> keys;
    for (auto window : GetWindows()) {
        if (window->Group() == groupKey) keys.push_back(window->Key());
    }
    for (auto& key : keys) {
        if (auto window = GetWindow(key)) DropWindow(*window);
    }
}

}  // namespace Veltrane::UI
