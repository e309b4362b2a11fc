#include "sdk/ui/Hierarchy.h"

//   window       power  layer  history  locks others
//   Hud            1    1,3,5     -          -
//   Free           2      2       -          -
//   Standard       2      2      yes         -
//   Modal          4      4       -         yes
//
// A window can't take the focus, or the top of the history, from a window with more power (HierarchyPower). A
// window in a higher layer (RenderLayer) is drawn above those in lower ones.

#include <algorithm>

#include "platform/device/Screen.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/log/Log.h"
#include "sdk/ui/WindowsPools.h"

namespace Veltrane::UI {
namespace {

bool RendersAbove(const Window& a, const Window& b) {
    return a.RenderLayer() != b.RenderLayer() ? a.RenderLayer() > b.RenderLayer()
                                              : a.RenderOffset() > b.RenderOffset();
}

}  // namespace

Hierarchy::Hierarchy(IWindowsPools& pools, UIConfigNode& config, WindowEvents& events)
    : pools(pools), config(config), events(events) {
    sceneUnloaded = World::Current().SceneUnloaded.Add(this, &Hierarchy::OnSceneUnloaded);
    screenChanged = Screen::Current().Changed.Add(this, &Hierarchy::OnScreenChanged);
}

Hierarchy::~Hierarchy() {
    for (auto [key, window] : windows) window.Held()->SetHierarchy(nullptr);
    queue.Clear();
    // Ends the requests while this hierarchy still exists, because their callbacks may use it.
    for (auto [key, window] : windows) window.Held()->FailRequestsInFlight();
}

// Registered windows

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

/// First disconnects the window, so that no handler can show it again. Then its requests in flight fail,
/// because the queue may wait for their end.
void Hierarchy::RemoveWindow(const std::string& key) {
    auto found = windows.Find(key);
    if (!found) return;
    auto held = *found;
    auto& window = *held.Held();
    windows.Remove(key);
    window.keyRefiled.Disconnect();
    window.SetHierarchy(nullptr);
    queue.RemoveTasksFor(window);
    TakeOffScreen(window);
    window.FailRequestsInFlight();
    queue.AbortRunningTaskOf(window);
    focusOrder.EndTransitions(window);
    auto wasOnTop = history.Top() == &window;
    RemoveFromLists(window);
    window.TryDeinitialize();
    history.CloseTransition(&window, history.Top());
    if (wasOnTop && Core::BehaviourHost) {
        // Shows the next window of the history in the next frame, unless the caller shows another one first.
        topReturns = Core::BehaviourHost->FrameUpdate().Add([this] {
            topReturns.Disconnect();
            history.BringBackTop();
        });
    }
}

void Hierarchy::TakeOffScreen(Window& window) {
    std::erase(visibleWindows, &window);
    RemoveWindowInternal(window);
}

void Hierarchy::RemoveFromLists(Window& window) {
    // The history is updated here, so a hide that is in flight mustn't update it again.
    if (auto& hide = window.HideInFlight()) hide->TriggerHierarchyEvents = false;
    history.Remove(window);
    // The window stays on the screen until its transition has ended.
    auto isGoing = window.HasRequestInFlight();
    if (!isGoing) TakeOffScreen(window);
    focusOrder.Remove(window);
    if (auto modal = dynamic_cast<ModalWindow*>(&window); modal && !isGoing) Unlock(*modal);
    focusOrder.FocusCurrent();
}

/// Removes destroyed windows that haven't unregistered themselves. A window that was never active can't do
/// that, because its OnDestroy() isn't called.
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
        if (!found) continue;  // the window was removed together with another one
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

// Render order

void Hierarchy::UpdateRenderQueue(Window& window) {
    std::erase(visibleWindows, &window);
    auto place = std::find_if(visibleWindows.begin(), visibleWindows.end(),
                              [&](auto other) { return RendersAbove(*other, window); });
    auto index = static_cast<int>(place - visibleWindows.begin());
    visibleWindows.insert(place, &window);
    SortWindow(window, index);
}

void Hierarchy::PlaceAbove(const Window* below, Window& window) {
    auto& object = window.Owner();
    auto lower = below ? below->Owner().PlaceAmongSiblings() : -1;
    // If `window` comes before `below` in the list of children, taking it out moves `below` forward by one
    // place.
    object.SetPlaceAmongSiblings(object.PlaceAmongSiblings() < lower ? lower : lower + 1);
}

void Hierarchy::RemoveVisibleWindow(const Window& window) { std::erase(visibleWindows, &window); }

void Hierarchy::WindowWasHidden(Window& window) { events.WindowHidden.RaiseLogged(ListenerError, window); }

// Disabling other windows while a modal window is shown

void Hierarchy::Lock(ModalWindow& window) {
    auto isFirst = !IsLockedByModal();
    // A window that is shown again during its hide still holds the lock, and mustn't be counted twice.
    if (!std::exchange(window.holdsLock, true)) modalWindows.Raise();
    if (isFirst) {
        Log::Info("[ui] Locked.");
        NotifyVisible([this](Window& visible) {
            auto args = std::make_shared<DisableCallArgs>();
            args->CallType = EnableCallType::UiLock;
            if (IsLockedByModal()) visible.Disable(args);
        });
    }
    if (!window.holdsLock) return;  // a handler has removed the window
    if (auto modal = dynamic_cast<ModalWindow*>(focusOrder.Current())) modal->Disable();
}

void Hierarchy::Unlock(ModalWindow& window) {
    if (!std::exchange(window.holdsLock, false)) return;
    modalWindows.Release();
    if (!IsLockedByModal()) {
        Log::Info("[ui] Unlocked.");
        NotifyVisible([](Window& visible) {
            auto args = std::make_shared<EnableCallArgs>();
            args->CallType = EnableCallType::UiLock;
            visible.Enable(args);
        });
    }
    if (auto modal = dynamic_cast<ModalWindow*>(focusOrder.Current())) modal->Enable();
}

/// Calls `tell` for each visible window. Skips windows that an earlier call of `tell` has hidden or removed.
void Hierarchy::NotifyVisible(const std::function<void(Window&)>& tell) {
    for (auto window : std::vector(visibleWindows)) {
        auto isThere = std::ranges::find(visibleWindows, window) != visibleWindows.end();
        if (isThere && !window->IsHidden()) tell(*window);
    }
}

Window* Hierarchy::HideCurrentFocusedWindow() {
    auto focused = focusOrder.Current();
    Window* next = focusOrder.BelowCurrent();
    if (focused && focused == history.Top() && history.BelowTop()) next = history.BelowTop();
    if (focused) focused->Hide();
    return next;
}

// Dropping windows: each is hidden and removed from the history, without waiting in the queue

void Hierarchy::DropWindow(Window& window) {
    ++openDrops;
    auto finish = [this, dropped = Ref<Window>(&window), release = queue.Hold()] {
        if (dropped && !dropped->IsShowing()) RemoveFromLists(*dropped);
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
    history.BringBackTop();
    if (auto top = history.Top(); top && top->IsVisible()) top->Enable();
    history.CloseTransition(nullptr, history.Top());
    focusOrder.FocusCurrent();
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
