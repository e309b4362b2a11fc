#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/scene/World.h"
#include "sdk/ui/BackHistory.h"
#include "sdk/ui/FocusStack.h"
#include "sdk/ui/ModalWindow.h"
#include "sdk/ui/UIConfigNode.h"
#include "sdk/ui/WindowQueue.h"
#include "sdk/util/Semaphore.h"

namespace Veltrane::UI {

class IWindowsPools;

/// The list of all registered windows. It decides which window is drawn above which, and disables the other
/// windows while a modal window is shown. Subclasses put the windows on canvases.
class Hierarchy {
public:
    Hierarchy(IWindowsPools& pools, UIConfigNode& config, WindowEvents& events);
    virtual ~Hierarchy();
    Hierarchy(const Hierarchy&) = delete;
    Hierarchy& operator=(const Hierarchy&) = delete;

    WindowQueue& Queue() { return queue; }
    FocusStack& FocusOrder() { return focusOrder; }
    BackHistory& History() { return history; }
    IWindowsPools& Pools() const { return pools; }
    UIConfigNode& Config() const { return config; }
    WindowEvents& Events() const { return events; }
    bool IsShrankToSafeArea() const { return isShrankToSafeArea; }

    // Registered windows
    void AddWindow(Window& window);
    void RemoveWindow(const std::string& key);
    bool IsValidWindowKey(const std::string& key) const;  ///< if false, the reason is logged
    Window* GetWindow(std::string_view key) const;
    std::vector<Window*> GetWindows() const;

    // Render order
    void UpdateRenderQueue(Window& window);
    const std::vector<Window*>& VisibleWindows() const { return visibleWindows; }

    virtual void AssignWindow(Window& window) = 0;  ///< puts a newly registered window on a canvas
    virtual void WindowWasHidden(Window& window);
    /// Removes the window from the history, the focus stack and, once it doesn't show or hide any more, from
    /// the visible windows and the modal lock. It stays registered.
    void RemoveFromLists(Window& window);

    // Disabling other windows while a modal window is shown
    void Lock(ModalWindow& window);
    void Unlock(ModalWindow& window);
    bool IsLockedByModal() const { return modalWindows.IsLocked(); }

    /// Returns the window that will take the place of the hidden one, or null.
    Window* HideCurrentFocusedWindow();
    void DropWindow(Window& window);
    void DropWindowsFromGroup(const std::string& groupKey);

    /// Called for each window of a scene that was unloaded. It must unregister and destroy the window. If it
    /// isn't set, the window is only unregistered.
    std::function<void(Window&)> UnloadWindow;

protected:
    /// Puts the window on a canvas, between its neighbours in render order. `index` is its new place in
    /// VisibleWindows().
    virtual void SortWindow(Window& window, int index) = 0;
    virtual void RemoveWindowInternal(Window&) {}
    virtual void FitCanvases() = 0;  ///< adapts the canvases to a changed screen
    /// Moves `window` right above `below`, which has the same parent. If `below` is null, `window` becomes
    /// the lowest child.
    static void PlaceAbove(const Window* below, Window& window);
    void RemoveVisibleWindow(const Window& window);
    void SetShrankToSafeArea(bool value) { isShrankToSafeArea = value; }

private:
    void TakeOffScreen(Window& window);
    void NotifyVisible(const std::function<void(Window&)>& tell);
    void Validate();
    void OnSceneUnloaded(const SceneHandle& scene);
    void OnScreenChanged();
    void RestoreTop();

    IWindowsPools& pools;
    UIConfigNode& config;
    WindowEvents& events;
    bool isShrankToSafeArea = false;
    OrderedMap<std::string, Ref<Window>> windows;
    /// The visible windows, back to front, including those in a transition.
    std::vector<Window*> visibleWindows;
    Semaphore modalWindows;
    WindowQueue queue;
    FocusStack focusOrder{events};
    BackHistory history{queue, events};
    int openDrops = 0;  ///< number of dropped windows that are still hiding
    ScopedConnection sceneUnloaded, screenChanged;
    ScopedConnection topReturns;  ///< shows the history's top window again in the next frame
};

}  // namespace Veltrane::UI
