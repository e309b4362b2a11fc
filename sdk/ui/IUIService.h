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

/// Interface for objects that are notified of clicks on buttons with a tracking id.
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
    virtual int Layer() const = 0;                ///< the SceneObject::Layer() of all windows
    virtual bool IsShrankToSafeArea() const = 0;  ///< true if windows leave room for a notch or the like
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
    /// Arguments: the previous and the next top window; either may be null.
    virtual Signal<IWindow*, IWindow*>& HistoryTransitionWillStart() = 0;
    virtual Signal<IWindow*, IWindow*>& HistoryTransitionEnded() = 0;
    virtual Signal<const std::string&>& ButtonClicked() = 0;  ///< the argument is the button's tracking id

    virtual void RegisterWindow(Window& window) = 0;
    /// Removes the window from the window manager, but doesn't destroy it. Windows with `useWindowPool` are
    /// different: a copy returns to its pool, and the original is destroyed with the pool and all copies.
    virtual void UnregisterWindow(Window* window) = 0;
    /// Creates a window from a template. `overrideKey` replaces the template's key. Returns null if there is
    /// no such template. Reports an ArgumentError (see Exceptions) if the template isn't a window, or if the
    /// key is empty or taken.
    virtual Window* LoadAndRegisterWindow(const std::string& resourcesPath,
                                          const std::string& overrideKey = "") = 0;
    /// Unregisters and destroys the window. If the window belongs to a scene, only logs an error.
    virtual void UnloadAndUnregisterWindow(Window* window) = 0;
    void UnloadAndUnregisterWindow(const std::string& windowKey) {
        UnloadAndUnregisterWindow(GetWindow(windowKey));
    }

    virtual IFocusable* GetCurrentFocusedWindow() const = 0;
    virtual IWindow* GetTopHistoryWindow() const = 0;
    virtual std::vector<Window*> GetWindowsHistory() const = 0;  ///< bottom to top
    virtual IWindow* HideCurrentFocusedWindow() = 0;             ///< returns the window below it, or null
    virtual void DropWindowsFromGroup(const std::string& groupKey) = 0;
    virtual void PushWindowToHistory(const std::string& windowKey) = 0;
    virtual void RemoveWindowFromHistory(IWindow& window) = 0;

    virtual Window* GetWindow(const std::string& key) const = 0;  ///< null if there is no such window
    virtual std::vector<Window*> GetWindows() const = 0;
    /// All windows of a type, which may be an interface.
    std::vector<Window*> GetWindows(const Type& type) const;
    Window* GetWindow(const Type& type) const;  ///< the first one of the type, or null
    template <class T>
    std::vector<T*> GetWindows() const;
    template <class T>
    T* GetWindow() const;  ///< the first one that is a T, or null
    template <class T>
    T* GetWindow(const std::string& key) const;

    virtual Window* ShowWindow(const std::string& key) = 0;  ///< returns null if there is no such window
    virtual Window* HideWindow(const std::string& key) = 0;
    virtual void LookForNewWindows() = 0;  ///< registers the windows in the loaded scenes, see WindowGroup
    /// Removes destroyed graphics from the canvases now, without waiting for their next update.
    virtual void CleanUpCanvases() = 0;

    // Older names, kept for existing code: use GetWindow<T>() and the HistoryTransition signals instead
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
