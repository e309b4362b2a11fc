#pragma once

#include "sdk/ui/IWindow.h"
#include "sdk/ui/UIElement.h"

namespace platform {
class ElementGroup;
}

namespace Veltrane::UI {

/// An element with a key that the window hierarchy manages: it reports every step of its showing and hiding.
/// One that uses a window pool is only the origin of copies: asked to show, it shows a new one of them.
class Window : public UIElement, public virtual IWindow {
public:
    // Authored
    std::string alternativeCanvas;  ///< name of a canvas configuration; empty: the main canvas
    std::string groupIdentifier;    ///< windows that are dropped together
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
    bool IsInstance() const { return isInstance; }  ///< came from a pool
    bool IsPoolOrigin() const { return useWindowPool && !isInstance; }

    using UIElement::Disable;
    using UIElement::Enable;
    using UIElement::Hide;
    using UIElement::Show;
    void Show(const ShowArgs& args) override;
    void Hide(const HideArgs& args) override;
    void Enable(const EnableArgs& args) override;

    void SetKey(const std::string& newKey);  ///< refused, with a logged error, when empty or taken
    void Drop() override;
    void DropInternal(
        Callback callback);  ///< hides at once, whatever is queued, and leaves the history alone

    /// Itself, or for a pool origin the copy that was taken last, none without one in use.
    Window* GetLastWindowInstance();
    /// Itself, or for a pool origin a new copy.
    Window& GetNewWindowInstance();

    Signal<> PostHiddenInHierarchyCompleted;

    void Unregister();  ///< a copy goes back to its pool, an origin goes with its copies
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
    /// By a modal window above it.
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
    ScopedConnection keyRefiled;  ///< the hierarchy follows a change of key
    bool isInstance = false;
};

}  // namespace Veltrane::UI
