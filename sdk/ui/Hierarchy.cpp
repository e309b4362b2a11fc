#include "sdk/ui/Hierarchy.h"

// Three stacks and a queue.
//
//   requests   Show()/Hide() ─▶ commandWorker: one at a time, in order; a request that skips the queue or
//   overrides
//              the element's own opposite transition runs at once, and holds the queue until it has ended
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
#include "sdk/core/Log.h"
#include "sdk/ui/WindowsPools.h"
#include "sdk/util/Exceptions.h"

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
    windows.Remove(window.Key());  // one that was destroyed without a word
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

void Hierarchy::RemoveWindow(const std::string& key) {
    auto found = windows.Find(key);
    if (!found) return;
    auto held = *found;
    auto& window = *held.Held();
    // A request in flight fails first, while everybody can still hear of it: it may hold the queue.
    window.FailRequestInFlight();
    InternalDrop(window);
    windows.Remove(key);
    window.keyRefiled.Disconnect();
    if (auto modal = dynamic_cast<ModalWindow*>(&window)) Unlock(*modal);
    window.TryDeinitialize();
    auto isForWindow = [&](const UITask& task) { return task.TargetElement().Held() == &window; };
    commandWorker.RemoveTask(isForWindow);
    if (auto running = commandWorker.CurrentTask(); running && isForWindow(*running)) running->Abort();
    CloseHistoryTransitions(&window, nullptr, [&](const HistoryTransition& open) {
        return open.from == &window || open.to == &window;
    });
    RemoveWindowInternal(window);
    window.SetHierarchy(nullptr);
    FocusTopIfNeeded();
}

void Hierarchy::InternalDrop(Window& window) {
    Take(focusStack, &window);
    Take(history, &window);
    Take(visibleWindows, &window);
}

void Hierarchy::OnSceneUnloaded(const SceneHandle& scene) {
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
    auto& tasks = commandWorker.Tasks();
    return std::any_of(tasks.begin(), tasks.end(),
                       [&](auto& task) { return task->TargetElement().Held() == &element; });
}

bool Hierarchy::HasShowRequest(const UIElement& element) const {
    auto isShow = [&](const UITask& task) {
        return task.TargetElement().Held() == &element && dynamic_cast<const UIShowElementTask*>(&task);
    };
    auto running = commandWorker.CurrentTask();
    if (running && isShow(*running) && !running->IsFinished() && !element.IsShowing()) return true;
    auto& tasks = commandWorker.Tasks();
    return std::any_of(tasks.begin(), tasks.end(), [&](auto& task) { return isShow(*task); });
}

bool Hierarchy::HasHideRequest(const UIElement& element) const {
    auto& tasks = commandWorker.Tasks();
    return std::any_of(tasks.begin(), tasks.end(), [&](auto& task) {
        return task->TargetElement().Held() == &element && dynamic_cast<const UIHideElementTask*>(task.get());
    });
}

void Hierarchy::CreateShowRequest(UIElement& element, const ShowArgs& args) {
    commandWorker.RegisterTask(std::make_shared<UIShowElementTask>(element, args));
}

void Hierarchy::CreateHideRequest(UIElement& element, const HideArgs& args) {
    commandWorker.RegisterTask(std::make_shared<UIHideElementTask>(element, args));
}

void Hierarchy::CancelShowRequest(const UIElement& element) {
    commandWorker.RemoveTask([&](const UITask& task) {
        return task.TargetElement().Held() == &element && dynamic_cast<const UIShowElementTask*>(&task);
    });
}

void Hierarchy::CancelHideRequest(const UIElement& element) {
    commandWorker.RemoveTask([&](const UITask& task) {
        return task.TargetElement().Held() == &element && dynamic_cast<const UIHideElementTask*>(&task);
    });
}

void Hierarchy::CancelReturn(const StandardWindow& window) {
    commandWorker.RemoveTask([&](const UITask& task) {
        auto show = dynamic_cast<const UIShowElementTask*>(&task);
        return show && task.TargetElement().Held() == &window && show->Args()->CallType == CallType::History;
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
    if (CurrentFocusedWindow() == &window) FocusWindow(window);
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
    if (auto next = CurrentFocusedWindow()) FocusWindow(*next);
}

void Hierarchy::FocusWindow(FocusableWindow& window) {
    window.Focus();
    WindowFocused.Raise(window);
}

void Hierarchy::UnfocusWindow(FocusableWindow& window) {
    window.Unfocus();
    WindowUnfocused.Raise(window);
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
    if (!dynamic_cast<FocusableWindow*>(&window)) return;
    Log::Info("[ui] Focus transition started.");
    focusTransitions.Raise();
}

void Hierarchy::ShowOrHideEnded(Window& window) {
    if (!dynamic_cast<FocusableWindow*>(&window)) return;
    Log::Info("[ui] Focus transition ended.");
    focusTransitions.Release();
}

void Hierarchy::WindowWasHidden(Window& window) { WindowHidden.Raise(window); }

// Modal lock

void Hierarchy::Lock(ModalWindow& window) {
    window.holdsLock = true;
    auto isFirst = !IsLockedByModal();
    modalWindows.Raise();
    if (isFirst) {
        Log::Info("[ui] Locked.");
        for (auto visible : std::vector(visibleWindows)) {
            auto args = std::make_shared<DisableCallArgs>();
            args->CallType = EnableCallType::UiLock;
            visible->Disable(args);
        }
    }
    if (auto modal = dynamic_cast<ModalWindow*>(CurrentFocusedWindow())) modal->Disable();
}

void Hierarchy::Unlock(ModalWindow& window) {
    if (!std::exchange(window.holdsLock, false)) return;
    modalWindows.Release();
    if (!IsLockedByModal()) {
        Log::Info("[ui] Unlocked.");
        for (auto visible : std::vector(visibleWindows)) {
            auto args = std::make_shared<EnableCallArgs>();
            args->CallType = EnableCallType::UiLock;
            visible->Enable(args);
        }
    }
    if (auto modal = dynamic_cast<ModalWindow*>(CurrentFocusedWindow())) modal->Enable();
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
void Hierarchy::RebuildWindowHistory(StandardWindow& window) { history = {&window}; }

void Hierarchy::RegisterHistoryTriggerShow(StandardWindow& window, std::function<void()> continueTransition,
                                           std::function<void()> failAction) {
    if (TopHistoryWindow() == &window) {
        continueTransition();
        return;
    }
    auto below = AddWindowToHistory(window);
    OpenHistoryTransition(below, &window, false);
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
    OpenHistoryTransition(&window, next, true);
    if (next) next->ReactOnHideCall(window);
}

void Hierarchy::ShowTransitionFinished(StandardWindow& window, const ShowCallArgs& args) {
    Window* from = dynamic_cast<StandardWindow*>(args.CallSourceWindow.Get());
    if (history.size() >= 2) from = history[history.size() - 2];
    CloseHistoryTransitions(from, &window, [&](const HistoryTransition& open) {
        return open.to == &window || (!open.to && !open.from->IsHiding());
    });
}

void Hierarchy::HideTransitionFinished(StandardWindow& window) {
    auto isBack = GetHistoryPosition(window) >= 0;  // shown again before its hide had ended
    CloseHistoryTransitions(&window, nullptr, [&](const HistoryTransition& open) {
        if (!open.isByHide || open.from != &window) return false;
        return isBack || (open.to ? open.to->IsVisible() : history.empty());
    });
}

void Hierarchy::OpenHistoryTransition(Window* from, Window* to, bool isByHide) {
    auto isFirst = historyTransitions.empty();
    historyTransitions.push_back({from, to, isByHide});
    if (!isFirst) return;
    Log::InfoFormat("[ui] History transition started from '{0}' to '{1}'.", NameOf(from), NameOf(to));
    HistoryTransitionWillStart.Raise(from, to);
}

template <class Predicate>
void Hierarchy::CloseHistoryTransitions(Window* from, Window* to, Predicate isOver) {
    if (std::erase_if(historyTransitions, isOver) == 0 || !historyTransitions.empty()) return;
    Log::InfoFormat("[ui] History transition ended from '{0}' to '{1}'.", NameOf(from), NameOf(to));
    HistoryTransitionEnded.Raise(from, to);
}

std::string Hierarchy::NameOf(const Window* window) { return window ? window->Key() : ""; }

// Drop

void Hierarchy::DropWindow(Window& window) {
    auto release = HoldQueue();
    auto finish = [this, dropped = Ref<Window>(&window), release] {
        if (dropped && !dropped->IsShowing()) InternalDrop(*dropped);
        release();
        if (!commandWorker.IsLocked()) RestoreTop();
    };
    auto isOnScreen = window.IsShowing() || (window.IsVisible() && !window.IsHiding());
    if (isOnScreen) {
        window.DropInternal(finish);
    } else {
        finish();
    }
}

void Hierarchy::RestoreTop() {
    if (auto top = TopHistoryWindow()) {
        if (top->IsHidden()) {
            top->Show();
        } else if (top->IsVisible()) {
            if (top->IsDisabled()) top->Enable();
            CloseHistoryTransitions(nullptr, top, [](const HistoryTransition& open) { return !open.to; });
        }
    }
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
