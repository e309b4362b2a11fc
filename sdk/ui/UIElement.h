#pragma once

#include <memory>
#include <string>
#include <vector>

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
/// Windows override the steps: the ones with arguments decide, the ones named On… only hear about it. Steps
/// of one element never nest: what listeners ask of it in the middle of one begins when that one is done.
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

    void TryInitialize();    ///< logs what Initialize() throws: the element isn't initialized then
    void TryDeinitialize();  ///< logs what Deinitialize() throws: the element has ended all the same
    void BindToHierarchy(Hierarchy& parent, int layer, bool resetWindowPosition);

    // For the hierarchy's tasks
    void InvokeShow(const ShowArgs& args);
    void InvokeHide(const HideArgs& args);
    /// The element is being taken away: it is hidden from now on, and what was under way has failed.
    void FailRequestsInFlight();
    bool HasRequestInFlight() const { return showInFlight || hideInFlight; }
    bool IsBeingShown() const { return showInFlight != nullptr; }
    bool IsAboutToShow() const { return showInFlight && !IsShowing(); }  ///< somebody else has to make room

    void OnDisable() override {
        if (IsInTransition()) FailRequestsInFlight();
    }

protected:
    virtual void RunExecuteShow(const ShowArgs& args) { ExecuteShow(args); }
    virtual void ExecuteShow(const ShowArgs& args);
    virtual void ShowFailed(const ShowArgs& args);
    virtual void ShowSuccessful(const ShowArgs& args);
    virtual void ExecuteHide(const HideArgs& args);
    virtual void HideFailed(const HideArgs& args);
    virtual void HideSuccessful(const HideArgs& args);

    virtual void OnWillShow() { willShow.RaiseLogged(ListenerError); }
    virtual void OnWillHide() { willHide.RaiseLogged(ListenerError); }
    virtual void OnEnabled() { enabled.RaiseLogged(ListenerError); }
    virtual void OnDisabled() { disabled.RaiseLogged(ListenerError); }
    virtual void OnShown() { shown.RaiseLogged(ListenerError); }
    virtual void OnHidden() { hidden.RaiseLogged(ListenerError); }

    virtual void InitializeInternal();
    virtual void DeinitializeInternal() {}
    virtual void Initialize() {}    ///< for the window's author
    virtual void Deinitialize() {}  ///< for the window's author
    virtual void BindToHierarchyInternal(Hierarchy& parent, int layer, bool resetWindowPosition);
    virtual void LogElementEvent(const std::string& message) const;

    /// Asked again after whatever calls listeners.
    bool GoesOn(const ShowArgs& args) const { return showInFlight == args && !args->IsTerminated(); }
    bool GoesOn(const HideArgs& args) const { return hideInFlight == args && !args->IsTerminated(); }
    const ShowArgs& ShowInFlight() const { return showInFlight; }
    const HideArgs& HideInFlight() const { return hideInFlight; }
    /// Around each step that doesn't begin within another one of this element.
    void RunStep(const std::function<void()>& step);

    void SetHierarchy(Hierarchy* parent) { hierarchy = parent; }

private:
    friend class Hierarchy;
    /// None: a request failed, or it is not initialised.
    enum class State { None, Hidden, Showing, Visible, Hiding };

    struct LaterRequest {
        std::shared_ptr<ShowHideCallArgs> args;
        std::function<void()> invoke;
    };

    void EndStep();

    float ShowTime() const;
    float HideTime() const;
    bool RunsAtOnce(const ShowHideCallArgs& args, bool isInOpposite) const;
    void HoldQueueUntilDone(ShowHideCallArgs& args);

    Signal<> initialized, deinitialized, shown, hidden, enabled, disabled, willShow, willHide;
    std::unique_ptr<Effects::EffectGroup> effectGroup;
    Hierarchy* hierarchy = nullptr;
    ShowArgs showInFlight;  ///< until its last step
    HideArgs hideInFlight;
    std::vector<LaterRequest> requestsMeanwhile;  ///< that came in the middle of a step
    int steps = 0;                                ///< being run, one within the other
    State state = State::None;
    bool isInitialized = false;
    bool isEnabled = false;
};

}  // namespace Veltrane::UI
