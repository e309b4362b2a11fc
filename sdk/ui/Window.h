#pragma once

#include "sdk/ui/IWindow.h"
#include "sdk/ui/UIElement.h"

namespace platform {
class ElementGroup;
}

namespace Veltrane::UI {

/// A UI element that the window manager knows by its key. See its subclasses for the kinds of windows. If
/// `useWindowPool` is set, the window itself is never shown: each Show() shows a new copy of it.
class Window : public UIElement, public virtual IWindow {
public:
    // Loaded from the window's template or scene
    std::string alternativeCanvas;  ///< name of a canvas configuration; empty: the main canvas
    std::string groupIdentifier;    ///< name of the window's group, for DropWindowsFromGroup()
    std::string key;
    bool useWindowPool = false;
    static void Describe(TypeBuilder<Window>& type);

    const std::string& Key() const final { return key; }
    const std::string& SourceScene() const final { return sourceScene; }
    void SetSourceScene(std::string scene) { sourceScene = std::move(scene); }
    const std::string& Group() const final { return groupIdentifier; }
    platform::Canvas* Canvas() const final { return canvas; }
    void SetCanvas(platform::Canvas* value) { canvas = value; }
    Signal<const std::string&, const std::string&>& KeyChanged() final { return keyChanged; }

    int HierarchyPower() const override { return 1; }
    int RenderLayer() const override { return 0; }
    int RenderOffset() const override { return 0; }
    bool IsInstance() const { return isInstance; }  ///< true for a copy from a pool
    bool IsPoolOrigin() const { return useWindowPool && !isInstance; }

    using UIElement::Disable;
    using UIElement::Enable;
    using UIElement::Hide;
    using UIElement::Show;
    void Show(const ShowArgs& args) override;
    void Hide(const HideArgs& args) override;
    void Enable(const EnableArgs& args) override;

    void SetKey(const std::string& newKey);  ///< logs an error and does nothing if the key is empty or taken
    void Drop() override;
    /// Hides the window without waiting in the queue. The window below it in the history isn't shown again.
    /// Calls the callback when the hide has succeeded or failed.
    void DropInternal(Callback callback);

    /// Returns this window. For the origin of a pool, returns the copy that was taken last, or null if no
    /// copy is in use.
    Window* GetLastWindowInstance();
    /// Returns this window. For the origin of a pool, returns a new copy.
    Window& GetNewWindowInstance();

    Signal<>
        PostHiddenInHierarchyCompleted;  ///< raised when it was hidden, just after IUIService::WindowHidden()

    /// Removes the window from the window manager. A copy returns to its pool. An origin is destroyed with
    /// its pool and all copies.
    void Unregister();
    void OnDisable() override;
    void OnDestroy() override { Unregister(); }

protected:
    void ShowFailed(const ShowArgs& args) override;
    void HideFailed(const HideArgs& args) override;
    void HideSuccessful(const HideArgs& args) override;
    void OnWillShow() override;
    void OnWillHide() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnShown() override;
    void OnHidden() override;
    void InitializeInternal() override;
    void BindToHierarchyInternal(Hierarchy& parent, int layer, bool resetWindowPosition) override;
    void LogElementEvent(const std::string& message) const override;
    /// True when it can't be enabled because a modal window is open.
    virtual bool IsLocked() const;

private:
    void RequestFailed();
    friend class Hierarchy;
    friend class UIService;
    friend class WindowPool;
    void StretchToScreen();
    void ChangeKey(std::string newKey);
    void SetInputAllowed(bool allowed);

    Signal<const std::string&, const std::string&> keyChanged;
    std::string sourceScene;
    platform::Canvas* canvas = nullptr;
    Ref<platform::ElementGroup> elementGroup;
    ScopedConnection keyRefiled;  ///< when the key changes, updates the Hierarchy's map of windows by key
    bool isInstance = false;
};

}  // namespace Veltrane::UI
