#include "sdk/ui/UIElement.h"

// How a window is shown, from the call of Show() to the visible window:
//
//   Show()                     The request waits in the WindowQueue for its turn. It starts at once if it has
//     │                        SkipQueue set, or if it interrupts the hide of the same window.
//   InvokeShow()               Fails if the window is already visible or showing.
//     │
//   RunExecuteShow()           A standard window is added to the BackHistory. The previous top window hides
//     │                        first, then the show continues.
//   ExecuteShow()              A modal window locks the others. A focusable one takes the focus (FocusStack).
//     ├─ OnWillShow()          The Hierarchy puts the window on a canvas, in its render order. From now
//     │                        on, the window takes touches.
//     │  EffectGroup           Plays the transition, frame by frame.
//     │
//   ShowSuccessful()           The window is fully visible. Raises Shown, calls the caller's callback, and
//                              raises Enabled unless a modal window locks this one. The queue continues.
//
// Hide() works the same way: InvokeHide(), ExecuteHide(), HideSuccessful(). In ExecuteHide(), a standard
// window leaves the history, and the window below it is requested to show.
//
// A request that fails ends in ShowFailed() or HideFailed(). If a handler makes another request to the same
// window during a step, that request starts right after the step.

#include <algorithm>

#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "platform/scene/SceneObject.h"
#include "sdk/log/Log.h"
#include "sdk/ui/Hierarchy.h"

namespace Veltrane::UI {
namespace {

constexpr float ShortestTransition = 0.05f;  // seconds

template <class Args>
std::shared_ptr<Args> Request(IUIElement::Callback success, IUIElement::Callback fail) {
    auto args = std::make_shared<Args>();
    args->SuccessCallback.Add(std::move(success));
    args->FailCallback.Add(std::move(fail));
    return args;
}

}  // namespace

void UIElement::Describe(TypeBuilder<UIElement>& type) {
    type.Field<&UIElement::visibleOnActivation>()
        .Field<&UIElement::showTransitionTime>()
        .Field<&UIElement::hideTransitionTime>()
        .Field<&UIElement::equalTransitionTime>()
        .Method("Show", [](UIElement& element) { element.Show(); })
        .Method("ShowWithoutTransition", [](UIElement& element) { element.ShowWithoutTransition(); })
        .Method("Hide", [](UIElement& element) { element.Hide(); })
        .Method("HideWithoutTransition", [](UIElement& element) { element.HideWithoutTransition(); })
        .Method("Enable", [](UIElement& element) { element.Enable(); })
        .Method("Disable", [](UIElement& element) { element.Disable(); });
}

float UIElement::ShowTime() const { return std::max(showTransitionTime, ShortestTransition); }

float UIElement::HideTime() const {
    return std::max(equalTransitionTime ? showTransitionTime : hideTransitionTime, ShortestTransition);
}

bool UIElement::IsRegisteredInShowQueue() const { return hierarchy && hierarchy->Queue().HasShowOf(*this); }
bool UIElement::IsRegisteredInHideQueue() const { return hierarchy && hierarchy->Queue().HasHideOf(*this); }

void UIElement::LogElementEvent(const std::string& message) const {
    Log::InfoFormat("[ui] '{0}' - {1}.", IsDestroyed() ? "" : Owner().Name(), message);
}

// Public requests: create the arguments and pass them on

void UIElement::Show(Callback success, Callback fail) {
    LogElementEvent("Public show call requested");
    Show(Request<ShowCallArgs>(std::move(success), std::move(fail)));
}

void UIElement::ShowWithoutTransition(Callback success, Callback fail) {
    LogElementEvent("Public show w/o transition call requested");
    auto args = Request<ShowCallArgs>(std::move(success), std::move(fail));
    args->SkipTransition = args->SkipQueue = true;
    Show(args);
}

void UIElement::Hide(Callback success, Callback fail) {
    LogElementEvent("Public hide call requested");
    Hide(Request<HideCallArgs>(std::move(success), std::move(fail)));
}

void UIElement::HideWithoutTransition(Callback success, Callback fail) {
    LogElementEvent("Public hide w/o transition call requested");
    auto args = Request<HideCallArgs>(std::move(success), std::move(fail));
    args->SkipTransition = args->SkipQueue = true;
    Hide(args);
}

void UIElement::Enable() {
    LogElementEvent(Format("Enable requested. Is enabled: {0}", isEnabled));
    if (!isEnabled) Enable(std::make_shared<EnableCallArgs>());
}

void UIElement::Disable() {
    if (isEnabled) Disable(std::make_shared<DisableCallArgs>());
}

// Requests with arguments: start at once, or wait in the WindowQueue

bool UIElement::RunsAtOnce(const ShowHideCallArgs& args, bool isInOpposite) const {
    if (args.SkipQueue) return true;
    return isInOpposite && args.OverrideCall && !(hierarchy && hierarchy->Queue().HasTasksFor(*this));
}

/// Keeps the queue from starting other requests until this one has succeeded or failed.
void UIElement::HoldQueueUntilDone(ShowHideCallArgs& args) {
    if (!hierarchy) return;
    auto release = hierarchy->Queue().Hold();
    args.SuccessCallback.Add(release);
    args.FailCallback.Add(release);
}

void UIElement::Show(const ShowArgs& args) {
    LogElementEvent("Internal show call");
    if (args->IsTerminated()) {
        LogElementEvent("Show call aborted, because of args termiate flag.");
        return;
    }
    if (RunsAtOnce(*args, IsHiding())) {
        LogElementEvent(
            Format("Show call will invoke immediately becasue SkipQueue: {0} | Hiding & Override: {1}",
                   args->SkipQueue, IsHiding() && args->OverrideCall));
        args->CausedCallOverride = IsHiding();
        if (!args->SkipQueue) HoldQueueUntilDone(*args);
        InvokeShow(args);
        return;
    }
    LogElementEvent("Show call will be registered in the queue");
    if (hierarchy) {
        hierarchy->Queue().Add(*this, args);
    } else {
        args->Terminate();
    }
}

void UIElement::Hide(const HideArgs& args) {
    LogElementEvent("Internal hide call");
    if (args->IsTerminated()) {
        LogElementEvent("Hide call aborted, because of args terminate flag.");
        return;
    }
    if (RunsAtOnce(*args, IsShowing())) {
        LogElementEvent(
            Format("Hide call will invoke immediately because SkipQueue: {0} | Showing & Override: {1}",
                   args->SkipQueue, IsShowing() && args->OverrideCall));
        args->CausedCallOverride = IsShowing();
        if (!args->SkipQueue) HoldQueueUntilDone(*args);
        InvokeHide(args);
        return;
    }
    LogElementEvent("Hide call will be registered in the queue");
    if (hierarchy) {
        hierarchy->Queue().Add(*this, args);
    } else {
        args->Terminate();
    }
}

// Run the steps of a request, and postpone requests that are made during a step

void UIElement::RunStep(const std::function<void()>& step) {
    Ref<UIElement> held(this);
    ++steps;
    try {
        step();
    } catch (...) {
        // Requests that handlers made during the failed step are kept, and EndStep() starts them. The
        // requests in flight fail now, because the queue would wait for their end forever.
        auto meanwhile = std::exchange(postponedRequests, {});
        FailRequestsInFlight();
        postponedRequests.insert(postponedRequests.begin(), meanwhile.begin(), meanwhile.end());
        if (hierarchy) hierarchy->History().BringBackTop();
        EndStep();
        throw;
    }
    EndStep();
}

void UIElement::EndStep() {
    if (--steps > 0) return;
    for (auto& request : std::exchange(postponedRequests, {})) RunLogged(request.invoke, ListenerError);
}

// Steps of a request to show

void UIElement::InvokeShow(const ShowArgs& args) {
    if (steps > 0) {
        postponedRequests.push_back({args, [this, args] { InvokeShow(args); }});
        return;
    }
    if (args->IsTerminated()) {
        LogElementEvent("Show invoke aborted, because of args terminate flag.");
        return;
    }
    if (IsShowing() || IsVisible() || Owner().IsEnding()) {
        LogElementEvent(
            Format("Show invoke aborted, because IsShowing {0} | IsVisible {1}.", IsShowing(), IsVisible()));
        args->Terminate();
        return;
    }
    if (!effectGroup) {
        LogElementEvent("Show invoke aborted, because the element was never registered.");
        args->Terminate();
        return;
    }
    LogElementEvent("Show execution will be invoked.");
    auto replaced = std::exchange(showInFlight, args);
    RunStep([&] {
        if (replaced) replaced->Terminate();
        if (GoesOn(args)) RunExecuteShow(args);
    });
}

void UIElement::ExecuteShow(const ShowArgs& args) {
    if (!GoesOn(args)) {
        LogElementEvent("Show execution aborted, because of args terminate flag.");
        if (showInFlight == args) showInFlight = nullptr;
        return;
    }
    if (IsHidden()) state = State::Undefined;
    RunLogged([this] { OnWillShow(); }, ListenerError);
    if (showInFlight != args) return;  // a listener has ended or replaced the request
    state = State::Showing;
    Owner().SetActive(true);
    if (showInFlight != args) return;
    if (args->SkipTransition) {
        LogElementEvent("Show execution will start without transition.");
        effectGroup->PlayImmediateShowTransition();
        if (showInFlight == args) ShowSuccessful(args);
        return;
    }
    LogElementEvent("Show execution will start with transition.");
    effectGroup->ShowTransitionTime = ShowTime();
    effectGroup->PlayShowTransition([this, args] { RunStep([&] { ShowSuccessful(args); }); },
                                    [this, args] { RunStep([&] { ShowFailed(args); }); });
    args->FailCallback.Add([element = Ref<UIElement>(this)] {
        if (element) element->effectGroup->StopTransition();
    });
}

void UIElement::ShowSuccessful(const ShowArgs& args) {
    if (showInFlight != args) return;
    LogElementEvent("Show succeeded");
    showInFlight = nullptr;
    state = State::Visible;
    RunLogged([this] { OnShown(); }, ListenerError);
    args->OnSuccessCallback();
    if (IsVisible()) Enable();  // a callback may have hidden the element
}

void UIElement::ShowFailed(const ShowArgs& args) {
    LogElementEvent("Show failed");
    if (showInFlight == args) showInFlight = nullptr;
    if (IsShowing()) {
        state = State::Undefined;
    } else if (state == State::Undefined) {
        state = State::Hidden;  // the show failed before its transition began
        Disable();
    }
    args->OnFailCallback();
}

// Steps of a request to hide

void UIElement::InvokeHide(const HideArgs& args) {
    if (steps > 0) {
        postponedRequests.push_back({args, [this, args] { InvokeHide(args); }});
        return;
    }
    if (args->IsTerminated()) {
        LogElementEvent("Hide invoke aborted, because of args termiate flag.");
        return;
    }
    if (IsHidden() || IsHiding()) {
        LogElementEvent(
            Format("Hide invoke aborted, because IsHiding {0} | IsHidden {1}.", IsHiding(), IsHidden()));
        args->Terminate();
        return;
    }
    if (!effectGroup) {
        LogElementEvent("Hide invoke aborted, because the element was never registered.");
        args->Terminate();
        return;
    }
    LogElementEvent("Hide execution will be invoked.");
    hideInFlight = args;
    RunStep([&] { ExecuteHide(args); });
}

void UIElement::ExecuteHide(const HideArgs& args) {
    if (!GoesOn(args)) return;
    if (IsVisible()) state = State::Undefined;
    RunLogged([this] { OnWillHide(); }, ListenerError);
    if (hideInFlight != args) return;
    state = State::Hiding;
    Disable();
    if (hideInFlight != args) return;
    if (args->SkipTransition) {
        LogElementEvent("Hide execution will start without transition.");
        effectGroup->PlayImmediateHideTransition();
        if (hideInFlight == args) HideSuccessful(args);
        return;
    }
    LogElementEvent("Hide execution will start with transition.");
    effectGroup->HideTransitionTime = HideTime();
    effectGroup->PlayHideTransition([this, args] { RunStep([&] { HideSuccessful(args); }); },
                                    [this, args] { RunStep([&] { HideFailed(args); }); });
    args->FailCallback.Add([element = Ref<UIElement>(this)] {
        if (element) element->effectGroup->StopTransition();
    });
}

void UIElement::HideSuccessful(const HideArgs& args) {
    if (hideInFlight != args) return;
    hideInFlight = nullptr;
    state = State::Hidden;
    if (!IsDestroyed()) Owner().SetActive(false);
    RunLogged([this] { OnHidden(); }, ListenerError);
    args->OnSuccessCallback();
}

void UIElement::HideFailed(const HideArgs& args) {
    if (hideInFlight == args) hideInFlight = nullptr;
    if (IsHiding()) state = State::Undefined;
    args->OnFailCallback();
}

void UIElement::FailRequestsInFlight() {
    for (auto& request : std::exchange(postponedRequests, {})) request.args->Terminate();
    if (!showInFlight && !hideInFlight) return;
    effectGroup->AbandonTransition();
    RunStep([this] {
        state = State::Hidden;
        Owner().SetActive(false);
        Disable();
        if (auto args = showInFlight) ShowFailed(args);
        if (auto args = hideInFlight) HideFailed(args);
    });
}

// Enable and disable input

void UIElement::Enable(const EnableArgs& args) {
    if (args->IsTerminated()) return;
    isEnabled = !IsHiding();  // an element that is hiding takes no input
    if (isEnabled) RunLogged([this] { OnEnabled(); }, ListenerError);
}

void UIElement::Disable(const DisableArgs& args) {
    if (args->IsTerminated()) return;
    isEnabled = false;
    RunLogged([this] { OnDisabled(); }, ListenerError);
}

// Initialize and deinitialize the element, and bind it to a hierarchy

void UIElement::TryInitialize() {
    if (isInitialized) return;
    RunLogged(
        [this] {
            InitializeInternal();
            Initialize();
            isInitialized = true;
        },
        "Error while initializing window '" + Owner().Name() + "': ");
    if (!isInitialized) return;
    initialized.RaiseLogged(ListenerError);
    if (visibleOnActivation) ShowWithoutTransition();
}

void UIElement::InitializeInternal() {
    state = State::Hidden;
    isEnabled = false;
    if (!effectGroup) effectGroup = std::make_unique<Effects::EffectGroup>(*this);
}

void UIElement::TryDeinitialize() {
    if (!isInitialized) return;
    auto words = "Error while deinitializing window '" + Owner().Name() + "': ";
    RunLogged([this] { Deinitialize(); }, words);
    RunLogged([this] { DeinitializeInternal(); }, words);
    isInitialized = false;
    deinitialized.RaiseLogged(ListenerError);
}

void UIElement::BindToHierarchy(Hierarchy& parent, int layer, bool resetWindowPosition) {
    BindToHierarchyInternal(parent, layer, resetWindowPosition);
}

void UIElement::BindToHierarchyInternal(Hierarchy&, int layer, bool) {
    Owner().SetLayer(layer);
    Disable();
    Owner().SetActive(false);
}

void RegisterUIElement(TypeRegistry& types) {
    types.AddInterface<IUIElement>("Veltrane.UI.IUIElement");
    types.Add<UIElement, IUIElement>("Veltrane.UI.UIElement");
}

}  // namespace Veltrane::UI
