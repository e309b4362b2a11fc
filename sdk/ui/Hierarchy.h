#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/scene/World.h"
#include "sdk/services/Worker.h"
#include "sdk/ui/HudWindow.h"
#include "sdk/ui/ModalWindow.h"
#include "sdk/ui/StandardWindow.h"
#include "sdk/ui/UIConfigNode.h"
#include "sdk/ui/UITask.h"
#include "sdk/util/Semaphore.h"

namespace Veltrane::UI {

class IWindowsPools;

/// All registered windows: who is focused, what the back key returns to, who renders above whom, whom a modal
/// window locks, and in which order requests run. The concrete kinds decide where the windows are placed.
class Hierarchy {
public:
    Hierarchy(IWindowsPools& pools, UIConfigNode& config);
    virtual ~Hierarchy();
    Hierarchy(const Hierarchy&) = delete;
    Hierarchy& operator=(const Hierarchy&) = delete;

    Signal<IWindow&> WindowHidden, WindowShown, WindowDisabled, WindowEnabled, WindowWillShow, WindowWillHide;
    Signal<IFocusable&> WindowFocused, WindowUnfocused;
    Signal<IWindow*, IWindow*> HistoryTransitionWillStart,
        HistoryTransitionEnded;  ///< from, to; either may be none

    IWindowsPools& Pools() const { return pools; }
    UIConfigNode& Config() const { return config; }
    bool IsShrankToSafeArea() const { return isShrankToSafeArea; }

    // Registry
    void AddWindow(Window& window);
    void RemoveWindow(const std::string& key);
    bool IsValidWindowKey(const std::string& key) const;  ///< logs why not
    Window* GetWindow(std::string_view key) const;
    std::vector<Window*> GetWindows() const;
    template <class T>
    T* GetWindow() const {
        for (auto window : GetWindows()) {
            if (auto found = dynamic_cast<T*>(window)) return found;
        }
        return nullptr;
    }

    // Queue
    bool HasTasksForElement(const UIElement& element) const;
    bool HasShowRequest(const UIElement& element) const;  ///< waiting, or on its way to its first step
    bool HasHideRequest(const UIElement& element) const;
    void CreateShowRequest(UIElement& element, const ShowArgs& args);
    void CreateHideRequest(UIElement& element, const HideArgs& args);
    std::function<void()> HoldQueue();  ///< until the returned function is called; further calls do nothing

    // Focus
    void Focus(FocusableWindow& window);
    void Unfocus(FocusableWindow& window);
    FocusableWindow* CurrentFocusedWindow() const;
    Window* HideCurrentFocusedWindow();  ///< returns the window that will be on top
    bool IsFocusInTransition() const { return !focusTransitions.empty(); }

    // Render order
    void UpdateRenderQueue(Window& window);
    const std::vector<Window*>& VisibleWindows() const { return visibleWindows; }

    // What windows tell of themselves
    void NotifyWindowWillShow(Window& window);
    void NotifyWindowWillHide(Window& window);
    void ShowOrHideEnded(Window& window);
    virtual void AssignWindow(Window& window) = 0;  ///< a newly bound one gets its place
    virtual void WindowWasHidden(Window& window);
    void Leave(Window& window);  ///< all that is listed below and above, but for the registry

    // Modal lock
    void Lock(ModalWindow& window);
    void Unlock(ModalWindow& window);
    bool IsLockedByModal() const { return modalWindows.IsLocked(); }

    // Back history
    StandardWindow* TopHistoryWindow() const;
    std::vector<Window*> WindowsHistory() const;                 ///< bottom to top
    int GetHistoryPosition(const StandardWindow& window) const;  ///< from the top; -1 when absent
    StandardWindow* AddWindowToHistory(StandardWindow& window);  ///< returns the one that it was placed above
    void RemoveWindowFromHistory(const StandardWindow& window);
    void KeepInHistoryBelow(const IHistoryTrigger& above, StandardWindow& window);
    void RebuildWindowHistory(StandardWindow& window);
    void RegisterHistoryTriggerShow(StandardWindow& window, std::function<void()> continueTransition,
                                    std::function<void()> failAction);
    void HistoryTriggerHide(StandardWindow& window, const HideCallArgs& args);
    void ShowTransitionFinished(StandardWindow& window, const ShowCallArgs& args);
    void HideTransitionFinished(StandardWindow& window);
    bool IsHistoryInTransition() const { return isHistoryInTransition; }
    /// Takes back the show by which the window would return to the top of the history.
    void CancelReturn(const StandardWindow& window);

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
    void FocusWindow(FocusableWindow& window);
    void UnfocusWindow(FocusableWindow& window);
    void FocusTopIfNeeded();
    void TakeOffScreen(Window& window);
    void TellVisible(const std::function<void(Window&)>& tell);
    void Validate();
    void OnSceneUnloaded(const SceneHandle& scene);
    void OnScreenChanged();
    void BeginFocusTransition(Window& window);
    void RestoreTop();
    void OpenHistoryTransition(Window* from, Window* to);
    void CloseHistoryTransition(Window* from, Window* to, const Window* finished = nullptr);
    static std::string NameOf(const Window* window);

    IWindowsPools& pools;
    UIConfigNode& config;
    bool isShrankToSafeArea = false;
    OrderedMap<std::string, Ref<Window>> windows;
    std::vector<FocusableWindow*> focusStack;  ///< the last one has the focus
    std::vector<StandardWindow*> history;      ///< the last one is the top
    std::vector<Window*> visibleWindows;       ///< showing or shown, back to front
    bool isHistoryInTransition = false;
    std::vector<const Window*> focusTransitions;  ///< focusable ones that show or hide
    Semaphore modalWindows;
    Work::Worker<UITask> commandWorker;
    int openDrops = 0;
    ScopedConnection sceneUnloaded, screenChanged;
};

}  // namespace Veltrane::UI
