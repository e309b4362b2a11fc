#pragma once

#include <string>
#include <vector>

#include "sdk/core/BackRequest.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceSlot.h"
#include "sdk/ui/IWindow.h"
#include "sdk/ui/UICamera.h"

namespace Veltrane::UI {

class Hierarchy;
class IWindowsPools;
class Window;
struct PredefinedWindows;

/// Hears of the clicks on buttons that have a tracking id.
class IButtonWasClickedMethodHandler {
public:
    virtual ~IButtonWasClickedMethodHandler() = default;
    virtual void ButtonWasClicked(const std::string& trackingId) = 0;
};

/// The window manager, reached as Core::UI.
class IUIService : public virtual IAsyncCoreService, public IFocusedWindows {
public:
    static void Describe(TypeBuilder<IUIService>& type);

    virtual const UICamera& Camera() const = 0;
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
    /// Those that are of the type, which may be an interface.
    std::vector<Window*> GetWindows(const Type& type) const;
    Window* GetWindow(const Type& type) const;  ///< the first of them
    template <class T>
    std::vector<T*> GetWindows() const;
    template <class T>
    T* GetWindow() const;  ///< the first registered one that is a T
    template <class T>
    T* GetWindow(const std::string& key) const;

    virtual Window* ShowWindow(const std::string& key) = 0;  ///< none when absent
    virtual Window* HideWindow(const std::string& key) = 0;
    virtual void LookForNewWindows() = 0;  ///< registers those in the loaded scenes
    virtual void CleanUpCanvases() = 0;    ///< lets them forget now what has gone, not at the next touch

    // Older names
    Veltrane::UI::PredefinedWindows PredefinedWindows() const;
    Veltrane::UI::PredefinedWindows DefinedWindows() const;
    Signal<IWindow*, IWindow*>& TransitionWillStart() { return HistoryTransitionWillStart(); }
    Signal<IWindow*, IWindow*>& TransitionEnded() { return HistoryTransitionEnded(); }
    void UnloadRegisteredWindow(Window* window) { UnloadAndUnregisterWindow(window); }
    void UnloadRegisteredWindow(const std::string& windowKey) { UnloadAndUnregisterWindow(windowKey); }
};

}  // namespace Veltrane::UI

#include "sdk/ui/Window.h"

namespace Veltrane::UI {

template <class T>
std::vector<T*> IUIService::GetWindows() const {
    std::vector<T*> found;
    for (auto window : GetWindows()) {
        if (auto wanted = dynamic_cast<T*>(window)) found.push_back(wanted);
    }
    return found;
}

template <class T>
T* IUIService::GetWindow() const {
    auto all = GetWindows<T>();
    return all.empty() ? nullptr : all.front();
}

template <class T>
T* IUIService::GetWindow(const std::string& key) const {
    return dynamic_cast<T*>(GetWindow(key));
}

}  // namespace Veltrane::UI

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::UI::IUIService> UI;
}
