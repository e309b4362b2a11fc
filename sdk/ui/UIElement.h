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

/// The base class of windows. It carries out requests to show and hide the window, at once or when their turn
/// in the WindowQueue comes. These are its states:
///
///     hidden ──Show──▶ showing ──▶ visible ──Hide──▶ hiding ──▶ hidden
///                         └──────Hide──────▶            └──Show──▶ showing
///
/// A request is carried out in steps, see the top of UIElement.cpp. Subclasses override functions with
/// arguments, like ExecuteShow(), to change a step, and functions like OnShown() to be notified. A request
/// that a handler makes during a step starts after that step.
class UIElement : public Component, public virtual IUIElement {
public:
    // Loaded from the window's template or scene
    bool visibleOnActivation = false;
    float showTransitionTime = 0.25f;  ///< seconds, at least 0.05
    float hideTransitionTime = 0.25f;
    bool equalTransitionTime = true;  ///< if true, hiding takes as long as showing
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

    // Requests to show, hide, enable and disable with all their arguments, for the window manager and for
    // subclasses
    virtual void Show(const ShowArgs& args);
    virtual void Hide(const HideArgs& args);
    virtual void Enable(const EnableArgs& args);
    virtual void Disable(const DisableArgs& args);

    void TryInitialize();    ///< if Initialize() throws, logs the exception and leaves it uninitialized
    void TryDeinitialize();  ///< if Deinitialize() throws, logs the exception and continues
    void BindToHierarchy(Hierarchy& parent, int layer, bool resetWindowPosition);

    // Called by the tasks of the WindowQueue when the request's turn has come
    void InvokeShow(const ShowArgs& args);
    void InvokeHide(const HideArgs& args);
    /// Hides the element at once, without a transition, and calls the fail callbacks of its requests in
    /// flight.
    void FailRequestsInFlight();
    bool HasRequestInFlight() const { return showInFlight || hideInFlight; }
    bool IsBeingShown() const { return showInFlight != nullptr; }
    /// True while a requested show waits, for example until the previous window is hidden.
    bool IsAboutToShow() const { return showInFlight && !IsShowing(); }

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
    virtual void Initialize() {}    ///< for the game's windows to override
    virtual void Deinitialize() {}  ///< for the game's windows to override
    virtual void BindToHierarchyInternal(Hierarchy& parent, int layer, bool resetWindowPosition);
    virtual void LogElementEvent(const std::string& message) const;

    /// False when the request was ended or replaced. Handlers may cause that, so check it after calling them.
    bool GoesOn(const ShowArgs& args) const { return showInFlight == args && !args->IsTerminated(); }
    bool GoesOn(const HideArgs& args) const { return hideInFlight == args && !args->IsTerminated(); }
    const ShowArgs& ShowInFlight() const { return showInFlight; }
    const HideArgs& HideInFlight() const { return hideInFlight; }
    /// Runs a step. Steps can be nested: after the outermost one, starts the requests that handlers made
    /// during the steps. If the step throws, the requests in flight fail.
    void RunStep(const std::function<void()>& step);

    void SetHierarchy(Hierarchy* parent) { hierarchy = parent; }

private:
    friend class Hierarchy;
    /// Undefined: not initialized, or a request has failed, or the element is just changing to the next
    /// state.
    enum class State { Undefined, Hidden, Showing, Visible, Hiding };

    struct PostponedRequest {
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
    ShowArgs showInFlight;  ///< the show that is being carried out, or null
    HideArgs hideInFlight;
    std::vector<PostponedRequest> postponedRequests;  ///< requests that came during a step
    int steps = 0;                                    ///< number of nested steps that are running
    State state = State::Undefined;
    bool isInitialized = false;
    bool isEnabled = false;
};

}  // namespace Veltrane::UI
