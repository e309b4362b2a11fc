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

/// All registered windows: who renders above whom, and whom a modal window locks. The concrete kinds decide
/// where the windows are placed.
class Hierarchy {
public:
    Hierarchy(IWindowsPools& pools, UIConfigNode& config, WindowEvents& events);
    virtual ~Hierarchy();
    Hierarchy(const Hierarchy&) = delete;
    Hierarchy& operator=(const Hierarchy&) = delete;

    WindowQueue& Queue() { return queue; }           ///< in which order requests run
    FocusStack& FocusOrder() { return focusOrder; }  ///< who is focused
    BackHistory& History() { return history; }       ///< what the back key returns to
    IWindowsPools& Pools() const { return pools; }
    UIConfigNode& Config() const { return config; }
    WindowEvents& Events() const { return events; }
    bool IsShrankToSafeArea() const { return isShrankToSafeArea; }

    // Registry
    void AddWindow(Window& window);
    void RemoveWindow(const std::string& key);
    bool IsValidWindowKey(const std::string& key) const;  ///< logs why not
    Window* GetWindow(std::string_view key) const;
    std::vector<Window*> GetWindows() const;

    // Render order
    void UpdateRenderQueue(Window& window);
    const std::vector<Window*>& VisibleWindows() const { return visibleWindows; }

    virtual void AssignWindow(Window& window) = 0;  ///< a newly bound one gets its place
    virtual void WindowWasHidden(Window& window);
    void Leave(Window& window);  ///< all that is listed below and above, but for the registry

    // Modal lock
    void Lock(ModalWindow& window);
    void Unlock(ModalWindow& window);
    bool IsLockedByModal() const { return modalWindows.IsLocked(); }

    Window* HideCurrentFocusedWindow();  ///< returns the window that will be on top
    void DropWindow(Window& window);
    void DropWindowsFromGroup(const std::string& groupKey);

    std::function<void(Window&)> UnloadWindow;  ///< what becomes of the windows of a scene that goes

protected:
    virtual void SortWindow(Window& window, int index) = 0;  ///< its new place among the visible windows
    virtual void RemoveWindowInternal(Window&) {}
    virtual void FitCanvases() = 0;  ///< the screen has changed
    /// Right above the one that renders below it, or lowest, whatever else lies on their canvas.
    static void PlaceAbove(const Window* below, Window& window);
    void RemoveVisibleWindow(const Window& window);
    void SetShrankToSafeArea(bool value) { isShrankToSafeArea = value; }

private:
    void TakeOffScreen(Window& window);
    void TellVisible(const std::function<void(Window&)>& tell);
    void Validate();
    void OnSceneUnloaded(const SceneHandle& scene);
    void OnScreenChanged();
    void RestoreTop();

    IWindowsPools& pools;
    UIConfigNode& config;
    WindowEvents& events;
    bool isShrankToSafeArea = false;
    OrderedMap<std::string, Ref<Window>> windows;
    std::vector<Window*> visibleWindows;  ///< showing or shown, back to front
    Semaphore modalWindows;
    WindowQueue queue;
    FocusStack focusOrder{events};
    BackHistory history{queue, events};
    int openDrops = 0;
    ScopedConnection sceneUnloaded, screenChanged;
    ScopedConnection topReturns;  ///< in the next frame
};

}  // namespace Veltrane::UI
