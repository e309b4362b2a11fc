/*
 * Declares the window manager as a thin front for its Hierarchy, and static commands that reach it
 * through Core::UI. Questions about focus, history and windows are passed on to the hierarchy; as
 * long as there is none, the answer is false, null or an empty list. Signals don't depend on it,
 * because they are members of the service itself. Control also flows back: the pools call
 * RegisterWindow, and the hierarchy calls UnloadAndUnregisterWindow.
 */
#pragma once

#include <memory>

#include "platform/scene/World.h"
#include "sdk/core/CoreService.h"
#include "sdk/ui/Hierarchy.h"
#include "sdk/ui/IUIService.h"
#include "sdk/ui/WindowsPools.h"

namespace Veltrane::UI {

/// The window manager. At its start, it reads the UIConfigNode, creates the root object of all windows, and
/// loads the predefined windows. Later, it registers the windows of each scene, and checks the back key in
/// each frame. Before its start, windows can't be registered, found or shown, but handlers can be added to
/// its signals.
class UIService : public AsyncCoreService, public virtual IUIService, public IButtonWasClickedMethodHandler {
public:
    static void Describe(TypeBuilder<UIService>& type);

    const UICamera& Camera() const override { return camera; }
    int Layer() const override { return config->uiLayer; }
    bool IsShrankToSafeArea() const override { return hierarchy && hierarchy->IsShrankToSafeArea(); }
    bool IsHistoryInTransition() const override { return hierarchy && hierarchy->History().IsInTransition(); }
    bool IsFocusInTransition() const override {
        return hierarchy && hierarchy->FocusOrder().IsInTransition();
    }
    IWindowsPools& WindowsPools() override { return pools; }

    Signal<IWindow&>& WindowHidden() override { return events.WindowHidden; }
    Signal<IWindow&>& WindowShown() override { return events.WindowShown; }
    Signal<IWindow&>& WindowDisabled() override { return events.WindowDisabled; }
    Signal<IWindow&>& WindowEnabled() override { return events.WindowEnabled; }
    Signal<IWindow&>& WindowWillShow() override { return events.WindowWillShow; }
    Signal<IWindow&>& WindowWillHide() override { return events.WindowWillHide; }
    Signal<IFocusable&>& WindowFocused() override { return events.WindowFocused; }
    Signal<IFocusable&>& WindowUnfocused() override { return events.WindowUnfocused; }
    Signal<IWindow*, IWindow*>& HistoryTransitionWillStart() override {
        return events.HistoryTransitionWillStart;
    }
    Signal<IWindow*, IWindow*>& HistoryTransitionEnded() override { return events.HistoryTransitionEnded; }
    // Kept apart from `events`, because clicks arrive through ButtonWasClicked and not through the
    // hierarchy.
    Signal<const std::string&>& ButtonClicked() override { return buttonClicked; }
    void ButtonWasClicked(const std::string& trackingId) override { buttonClicked.Raise(trackingId); }

    void RegisterWindow(Window& window) override;
    void UnregisterWindow(Window* window) override;
    Window* LoadAndRegisterWindow(const std::string& resourcesPath,
                                  const std::string& overrideKey = "") override;
    using IUIService::UnloadAndUnregisterWindow;
    // Refuses a window that has a source scene, and only logs an error. UnregisterWindow has no
    // such limit, but leaves the object alive.
    void UnloadAndUnregisterWindow(Window* window) override;

    IFocusable* GetCurrentFocusedWindow() const override {
        return hierarchy ? hierarchy->FocusOrder().Current() : nullptr;
    }
    IBackRequestHandler* FocusedBackRequestHandler() const override;
    // Does the same as HideCurrentFocusedWindow, without telling which window it was.
    void HideFocusedWindow() override { HideCurrentFocusedWindow(); }
    IWindow* GetTopHistoryWindow() const override { return hierarchy ? hierarchy->History().Top() : nullptr; }
    std::vector<Window*> GetWindowsHistory() const override {
        return hierarchy ? hierarchy->History().Windows() : std::vector<Window*>();
    }
    IWindow* HideCurrentFocusedWindow() override {
        return hierarchy ? hierarchy->HideCurrentFocusedWindow() : nullptr;
    }
    void DropWindowsFromGroup(const std::string& groupKey) override {
        if (hierarchy) hierarchy->DropWindowsFromGroup(groupKey);
    }
    void PushWindowToHistory(const std::string& windowKey) override;
    void RemoveWindowFromHistory(IWindow& window) override;

    using IUIService::GetWindow;
    using IUIService::GetWindows;
    // The using-declarations above keep the overloads that take a Type visible. Without them, this
    // override would hide them from callers that use a UIService.
    Window* GetWindow(const std::string& key) const override {
        return hierarchy ? hierarchy->GetWindow(key) : nullptr;
    }
    std::vector<Window*> GetWindows() const override {
        return hierarchy ? hierarchy->GetWindows() : std::vector<Window*>();
    }
    Window* ShowWindow(const std::string& key) override;
    Window* HideWindow(const std::string& key) override;
    // Runs on the events chosen in SearchScenesForWindows, but can also be called directly after
    // windows were added in another way.
    void LookForNewWindows() override;
    void CleanUpCanvases() override;

protected:
    void Initialize(std::function<void(bool)> callback) override;
    void Deinitialize(std::function<void()> callback) override;

private:
    // Needs the loaded `config`, and must run before PreloadWindows, which creates its windows
    // below `root`.
    void BuildRoot();
    // Ends with `hierarchy` still in place, so methods that test it go on asking it.
    void TakeDown();
    void PreloadWindows();
    void SearchScenesForWindows();
    // Returns Key::None if the configured number has no counterpart.
    platform::Key BackKey() const;
    void CheckBackKey();
    /// Whether this service has started. If not, logs a warning that names `window`.
    bool HasStarted(const std::string& window) const;
    // Returns false if the window is refused. After a success, the caller still has to call
    // TryInitialize.
    bool BindAndFile(Window& window);

    // Begins as a default node and not as null, so that Layer() works before Initialize puts the
    // loaded one here.
    std::shared_ptr<UIConfigNode> config = std::make_shared<UIConfigNode>();
    // Refers to an object that belongs to the world, so TakeDown has to destroy it explicitly.
    Ref<SceneObject> root;
    // The function holds `this`, so the service must stay at the same address for its whole life.
    Veltrane::UI::WindowsPools pools{[this](Window& window) { RegisterWindow(window); }};
    WindowEvents events;
    // Its constructor receives `pools`, `config` and `events`. Because it is declared after them,
    // it is destroyed before them.
    std::unique_ptr<Hierarchy> hierarchy;  ///< null until the service starts
    Signal<const std::string&> buttonClicked;
    UICamera camera;
    // These connections and `frames` are declared last, so they are cut before the members that
    // their callbacks use are destroyed.
    std::vector<ScopedConnection> searches;
    ScopedConnection frames;
};

/// Functions that events in a scene can call, for example the click of a button.
class UICommands {
public:
    static void Describe(TypeBuilder<UICommands>& type);
    // An unknown key has no effect and raises no error.
    static void ShowWindow(std::string_view windowKey);
    static void HideWindow(std::string_view windowKey);
};

}  // namespace Veltrane::UI
