#pragma once

#include <memory>
#include <string>

#include "platform/scene/Component.h"
#include "sdk/ui/CallArgs.h"
#include "sdk/ui/EffectGroup.h"
#include "sdk/ui/IUIElement.h"

namespace Veltrane::UI {

class Hierarchy;

/// The root of a window: turns requests into steps, now or through the hierarchy's queue.
///
///     hidden ──Show──▶ showing ──▶ visible ──Hide──▶ hiding ──▶ hidden
///                         └──────Hide──────▶            └──Show──▶ showing
///
/// Windows override the steps: the ones with arguments decide, the ones named On… only hear about it.
class UIElement : public Component, public virtual IUIElement {
public:
    // Authored
    bool visibleOnActivation = false;
    float showTransitionTime = 0.25f;  ///< seconds; never shorter than 0.05
    float hideTransitionTime = 0.25f;
    bool equalTransitionTime = true;  ///< hiding takes as long as showing
    static void Describe(TypeBuilder<UIElement>& type);

    Signal<>& Initialized() final { return initialized; }
    Signal<>& Deinitialized() final { return deinitialized; }
    Signal<>& Shown() final { return shown; }
    Signal<>& Hidden() final { return hidden; }
    Signal<>& Enabled() final { return enabled; }
    Signal<>& Disabled() final { return disabled; }
    Signal<>& WillShow() final { return willShow; }
    Signal<>& WillHide() final { return willHide; }

    bool IsInitialized() const { return isInitialized; }
    bool IsEnabled() const final { return isEnabled; }
    bool IsShowing() const final { return state == State::Showing; }
    bool IsHiding() const final { return state == State::Hiding; }
    bool IsVisible() const final { return state == State::Visible; }
    bool IsHidden() const final { return state == State::Hidden; }
    bool IsRegisteredInShowQueue() const final;
    bool IsRegisteredInHideQueue() const final;
    int HierarchyPower() const override { return 0; }
    Hierarchy* ParentHierarchy() const { return hierarchy; }

    void Show(Callback success = {}, Callback fail = {}) override;
    void ShowWithoutTransition(Callback success = {}, Callback fail = {}) final;
    void Hide(Callback success = {}, Callback fail = {}) override;
    void HideWithoutTransition(Callback success = {}, Callback fail = {}) final;
    void Enable() final;
    void Disable() final;

    // The same requests with their arguments: for the hierarchy, for other windows, and to override
    virtual void Show(const ShowArgs& args);
    virtual void Hide(const HideArgs& args);
    virtual void Enable(const EnableArgs& args);
    virtual void Disable(const DisableArgs& args);

    void TryInitialize();
    void TryDeinitialize();
    void BindToHierarchy(Hierarchy& parent, int layer, bool resetWindowPosition);

    // For the hierarchy's tasks
    void InvokeShow(const ShowArgs& args);
    void InvokeHide(const HideArgs& args);
    /// Ends a running transition as failed: the element is being taken away.
    void FailRequestInFlight();

    void OnDisable() override { FailRequestInFlight(); }

protected:
    virtual void RunExecuteShow(const ShowArgs& args) { ExecuteShow(args); }
    virtual void ExecuteShow(const ShowArgs& args);
    virtual void ShowFailed(const ShowArgs& args);
    virtual void ShowSuccessful(const ShowArgs& args);
    virtual void ExecuteHide(const HideArgs& args);
    virtual void HideFailed(const HideArgs& args);
    virtual void HideSuccessful(const HideArgs& args);

    virtual void OnWillShow() { willShow.Raise(); }
    virtual void OnWillHide() { willHide.Raise(); }
    virtual void OnEnabled() { enabled.Raise(); }
    virtual void OnDisabled() { disabled.Raise(); }
    virtual void OnShown() { shown.Raise(); }
    virtual void OnHidden() { hidden.Raise(); }

    virtual void InitializeInternal();
    virtual void DeinitializeInternal() {}
    virtual void Initialize() {}    ///< for the window's author
    virtual void Deinitialize() {}  ///< for the window's author
    virtual void BindToHierarchyInternal(Hierarchy& parent, int layer, bool resetWindowPosition);
    virtual void LogElementEvent(const std::string& message) const;

    void SetHierarchy(Hierarchy* parent) { hierarchy = parent; }

private:
    friend class Hierarchy;
    enum class State {
        None,
        Hidden,
        Showing,
        Visible,
        Hiding
    };  ///< None: a request failed, or not initialised

    float ShowTime() const;
    float HideTime() const;
    bool RunsAtOnce(const ShowHideCallArgs& args, bool isInOpposite) const;
    void HoldQueueUntilDone(ShowHideCallArgs& args);

    Signal<> initialized, deinitialized, shown, hidden, enabled, disabled, willShow, willHide;
    std::unique_ptr<Effects::EffectGroup> effectGroup;
    Hierarchy* hierarchy = nullptr;
    ShowArgs showInFlight;
    HideArgs hideInFlight;
    State state = State::None;
    bool isInitialized = false;
    bool isEnabled = false;
};

}  // namespace Veltrane::UI
