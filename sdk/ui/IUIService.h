#pragma once

#include <string>
#include <vector>

#include "sdk/core/BackRequest.h"
#include "sdk/core/CoreService.h"
#include "sdk/ui/IWindow.h"

namespace Veltrane::UI {

class Hierarchy;
class IWindowsPools;
class Window;

/// The window manager, reached as Core::UI.
class IUIService : public virtual ICoreService, public IFocusedWindows {
public:
    static void Describe(TypeBuilder<IUIService>& type);

    virtual int Layer() const = 0;  ///< that all windows are on
    virtual bool IsShrankToSafeArea() const = 0;
    virtual bool IsHistoryInTransition() const = 0;
    virtual bool IsFocusInTransition() const = 0;
    virtual IWindowsPools& WindowsPools() = 0;

    virtual Signal<IWindow&>& WindowHidden() = 0;
    virtual Signal<IWindow&>& WindowShown() = 0;
    virtual Signal<IWindow&>& WindowDisabled() = 0;
    virtual Signal<IWindow&>& WindowEnabled() = 0;
    virtual Signal<IWindow&>& WindowWillShow() = 0;
    virtual Signal<IWindow&>& WindowWillHide() = 0;
    virtual Signal<IFocusable&>& WindowFocused() = 0;
    virtual Signal<IFocusable&>& WindowUnfocused() = 0;
    virtual Signal<IWindow*, IWindow*>& HistoryTransitionWillStart() = 0;  ///< from, to; either may be none
    virtual Signal<IWindow*, IWindow*>& HistoryTransitionEnded() = 0;
    virtual Signal<const std::string&>& ButtonClicked() = 0;  ///< with the button's tracking id

    virtual void RegisterWindow(Window& window) = 0;
    virtual void UnregisterWindow(Window* window) = 0;  ///< it stays where it is
    virtual Window* LoadAndRegisterWindow(const std::string& resourcesPath,
                                          const std::string& overrideKey = "") = 0;
    virtual void UnloadAndUnregisterWindow(Window* window) = 0;  ///< refused for a window that a scene holds
    void UnloadAndUnregisterWindow(const std::string& windowKey) {
        UnloadAndUnregisterWindow(GetWindow(windowKey));
    }

    virtual IFocusable* GetCurrentFocusedWindow() const = 0;
    virtual IWindow* GetTopHistoryWindow() const = 0;
    virtual std::vector<Window*> GetWindowsHistory() const = 0;  ///< bottom to top
    virtual IWindow* HideCurrentFocusedWindow() = 0;             ///< returns the one that will be on top
    virtual void DropWindowsFromGroup(const std::string& groupKey) = 0;
    virtual void PushWindowToHistory(const std::string& windowKey) = 0;
    virtual void RemoveWindowFromHistory(IWindow& window) = 0;

    virtual Window* GetWindow(const std::string& key) const = 0;  ///< none when absent
    virtual std::vector<Window*> GetWindows() const = 0;
    template <class T>
    T* GetWindow() const;  ///< the first registered one that is a T
    template <class T>
    T* GetWindow(const std::string& key) const;

    virtual Window* ShowWindow(const std::string& key) = 0;  ///< none when absent
    virtual Window* HideWindow(const std::string& key) = 0;
    virtual void LookForNewWindows() = 0;  ///< registers those in the loaded scenes
};

}  // namespace Veltrane::UI

#include "sdk/ui/Window.h"

namespace Veltrane::UI {

template <class T>
T* IUIService::GetWindow() const {
    for (auto window : GetWindows()) {
        if (auto found = dynamic_cast<T*>(window)) return found;
    }
    return nullptr;
}

template <class T>
T* IUIService::GetWindow(const std::string& key) const {
    return dynamic_cast<T*>(GetWindow(key));
}

}  // namespace Veltrane::UI
