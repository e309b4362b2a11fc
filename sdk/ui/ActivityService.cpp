/*
 * Shows an overlay window from the first Enter() to the matching last Exit(), with `entered` as
 * the counter. Without a state service, the window is shown and hidden directly. With one, Enter()
 * enters the configured activity state, the window is shown once that state is active, and the
 * last Exit() hides the window before it leaves the state. The isAwaiting flags hold back work
 * until the state service has started or finished a transition. Callbacks wait in two queues,
 * which are emptied when entering or exiting ends, with success or failure as the argument.
 */
#include "sdk/ui/ActivityService.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/core/PluginsService.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/log/Log.h"
#include "sdk/ui/IUIService.h"
#include "sdk/ui/PredefinedWindows.h"

namespace Veltrane {
namespace {

void CallAll(std::vector<IActivityService::Callback>& callbacks, bool result) {
    // The list is emptied before the first call. A callback may thus call Enter() or Exit() and
    // add to the list without disturbing this loop, and none is called twice.
    for (auto& callback : std::exchange(callbacks, {})) {
        RunLogged([&] { callback(result); }, "Error in a callback of the activity: ");
    }
}

void AddTo(std::vector<IActivityService::Callback>& callbacks, IActivityService::Callback callback) {
    // Empty callbacks are dropped here, so CallAll() can call each entry without a check.
    if (callback) callbacks.push_back(std::move(callback));
}

UI::IActivityWindow* FindWindow() { return Core::UI ? Core::UI->GetWindow<UI::IActivityWindow>() : nullptr; }

}  // namespace

void IActivityService::Describe(TypeBuilder<IActivityService>& type) {
    type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/activityModuleType",
                                      "Veltrane.ActivityService"})
        .With(ServiceInitializationConfigurationAttribute{true});
}

void ActivityService::Describe(TypeBuilder<ActivityService>& type) {
    // The order matters because Initialize() looks at Core::States only once. If the state service
    // came later, its events would never be connected.
    type.With(RequiredServicesAttribute())
        .With(InitializeAfterServicesAttribute{{"Veltrane.ILoggerConfiguratorService",
                                                "Veltrane.States.IStateService", "Veltrane.UI.IUIService"}});
}

void ActivityConfig::Describe(TypeBuilder<ActivityConfig>& type) {
    type.Field<&ActivityConfig::activityStateKey>(FormerName{"activitySubstateKey"});
}

void ActivityService::Initialize(std::function<void(bool)> callback) {
    config = Core::Config->GetConfigNode<ActivityConfig>();
    if (Core::States) {
        connections.emplace_back(
            Core::States->ActiveStateChanged().Add(this, &ActivityService::StatesOnActiveStateChanged));
        connections.emplace_back(
            Core::States->StartSucceeded().Add(this, &ActivityService::StatesOnStartSucceeded));
    }
    if (Core::Plugins) {
        // Touch requests from the plugins share the counter with all other callers, so each
        // DisableAllTouches needs its own EnableAllTouches.
        connections.emplace_back(Core::Plugins->System().DisableAllTouches.Add([this] { Enter(true, {}); }));
        connections.emplace_back(Core::Plugins->System().EnableAllTouches.Add([this] { Exit(true, {}); }));
    }
    callback(true);
}

void ActivityService::Deinitialize(std::function<void()> callback) {
    connections.clear();
    stateExited.Disconnect();
    callback();
}

void ActivityService::Enter(bool withTransition, Callback callback) {
    Log::Info("Activity Enter");
    enterWithTransition = withTransition;
    // Counted before any early return, so each call needs its own Exit(). After two calls the
    // value is 2: the first Exit() lowers it to 1 and the overlay stays, the second lowers it to 0
    // and hides it.
    entered.Raise();
    // An earlier Exit() still waits for the end of a state transition before it hides the overlay. It is
    // cancelled, so that the overlay stays visible.
    if (isAwaitingStateTransitionDuringExit) {
        isAwaitingStateTransitionDuringExit = false;
        // The waiting callers of Exit() get false, because the overlay is not going to be hidden
        // for them.
        CallExitCallbacks(false);
        if (callback) callback(true);
        return;
    }
    if (entered.Value() > 1) {
        Log::InfoFormat("Activity was already entered. Raising entered state to '{0}'", entered.Value());
        // While the first entry is still running, later callers share its result. Once it has
        // ended, they get true at once.
        if (isEntering) {
            AddTo(enterCallbacks, std::move(callback));
        } else if (callback) {
            callback(true);
        }
        return;
    }
    // The flag and the callback must be set before the calls below. With no window, for example,
    // ShowActivityWindow() reports success immediately, and a flag set afterwards would stay true.
    isEntering = true;
    AddTo(enterCallbacks, std::move(callback));
    if (Core::States) {
        EnterActivityState();
    } else {
        ShowActivityWindow([this] { FinishEntering(true); }, [this] { HandleCanceledActivityWindowShow(); });
    }
}

void ActivityService::FinishEntering(bool result) {
    // Cleared before the callbacks run, so that an Enter() made from one of them is not taken for
    // part of this entry.
    isEntering = false;
    Log::InfoFormat("Activity finish entering with result '{0}'", result);
    CallAll(enterCallbacks, result);
}

void ActivityService::Exit(bool withTransition, Callback callback) {
    Log::Info("Activity Exit");
    // Queued before anything can fail, so the error path below answers this callback too. If it is
    // not the last exit, the callback stays in the queue until a later one empties it.
    AddTo(exitCallbacks, std::move(callback));
    try {
        // Release() throws if the counter has nothing to release.
        entered.Release();
    } catch (const std::exception& error) {
        CallExitCallbacks(false);
        Log::ErrorFormat("Trying to exit Activity when it was not entered.\n {0}", error.what());
        return;
    }
    if (entered.IsLocked()) {
        Log::InfoFormat("Activity entered state released. Current entered state is '{0}'", entered.Value());
        return;
    }
    // Kept for the case in which the hiding is postponed, when this call's argument is no longer
    // at hand.
    lastExitWithTransition = withTransition;
    // The activity state has not been requested yet, or was interrupted and not requested again,
    // so there is no state to leave. Clearing the flag cancels the request.
    if (isAwaitingStateMachineStartup || isAwaitingStateTransition) {
        Log::Info(isAwaitingStateMachineStartup
                      ? "Exit Activity during state during state machine startup wait"
                      : "Exit Activity during state transition wait");
        (isAwaitingStateMachineStartup ? isAwaitingStateMachineStartup : isAwaitingStateTransition) = false;
        // isEntering is false if the entry had already succeeded before another state interrupted
        // it. Its callbacks have been answered then.
        if (isEntering) FinishEntering(false);
        CallExitCallbacks(true);
        return;
    }
    // Hiding can start at once if the activity state is active, if there is no state service, or
    // if no transition is running.
    if (activityState || !Core::States || !Core::States->IsSwitchingState()) {
        HideActivityAndExitState(withTransition);
    } else {
        // The state is probably just being entered. OnActivityStateBecameActive() finds this flag,
        // ends the entry with false and does the hiding.
        isAwaitingStateTransitionDuringExit = true;
    }
}

void ActivityService::CallExitCallbacks(bool result) {
    Log::InfoFormat("Activity call exit callback with result '{0}'", result);
    CallAll(exitCallbacks, result);
}

// Showing and hiding the overlay

void ActivityService::ShowActivityWindow(Step success, Step fail) {
    auto window = FindWindow();
    // A missing or already visible window counts as success, so that the entry is completed and
    // its callbacks are answered. `success` then runs before this method returns.
    if (!window || window->IsVisible()) {
        Log::Info("Activity cannot show ActivityWindow. Reporting successful show anyways.");
        success();
        return;
    }
    Log::Info("Activity show ActivityWindow");
    if (enterWithTransition) {
        window->Show(std::move(success), std::move(fail));
    } else {
        window->ShowWithoutTransition(std::move(success), std::move(fail));
    }
}

void ActivityService::HideActivityWindow(bool withTransition, Step success, Step fail) {
    auto window = FindWindow();
    if (!window) {
        Log::Info("Activity cannot hide ActivityWindow. Reporting successful hide anyways.");
        success();
        return;
    }
    Log::Info("Activity hide ActivityWindow");
    if (withTransition) {
        window->Hide(std::move(success), std::move(fail));
    } else {
        window->HideWithoutTransition(std::move(success), std::move(fail));
    }
}

void ActivityService::HandleCanceledActivityWindowShow() {
    if (!entered.IsLocked()) {  // Exit() was called while the overlay was being shown
        if (isEntering) FinishEntering(false);
        return;
    }
    Log::Error(
        "Something is interfering with ActivityWindow while Activity is using it. This should never happen!");
    FinishEntering(false);
}

void ActivityService::HideActivityAndExitState(bool withTransition) {
    // The pointer moves from the member into the callbacks. A further exit during the hiding
    // cannot leave the same state twice, and a newly activated state can be stored meanwhile.
    auto last = std::exchange(activityState, nullptr);
    auto lastName = last ? last->Identifier() : "";
    auto success = [this, last, lastName] {
        Log::InfoFormat("Hide Activity Window Success. Leaving ActivityState '{0}'", lastName);
        // The state is left only after the window is hidden, and the callers hear of success only
        // after both.
        if (last && Core::States) Core::States->ExitState(*last);
        CallExitCallbacks(true);
        ShowAgainIfEntered();
    };
    auto fail = [this, last] {
        Log::Info("Hide Activity Window Fail.");
        // If Enter() was called in the meantime, the state is kept. Otherwise it is left although
        // the window could not be hidden.
        if (!entered.IsLocked() && last && Core::States) {
            Log::Info("Leaving ActivityState on exit cancel");
            Core::States->ExitState(*last);
        }
        CallExitCallbacks(false);
    };
    HideActivityWindow(withTransition, success, fail);
}

/// Shows the overlay again if Enter() was called while the request to hide it still waited in the queue.
void ActivityService::ShowAgainIfEntered() {
    auto window = FindWindow();
    // Needed only without a state service. With one, the window is shown when the activity state
    // becomes active.
    if (entered.IsLocked() && !Core::States && window && window->IsHidden()) window->ShowWithoutTransition();
}

// Entering and leaving the activity state, if there is a StateService

void ActivityService::EnterActivityState() {
    // Shutting down and not being started are treated alike: the request waits for the next
    // successful start. A running transition has a flag of its own, and only without any of these
    // is the state entered now.
    if (Core::States->IsShuttingDown()) {
        Log::Warning(
            "Activity attempting to enter activity state while state machine is shutting down. This is a "
            "prohibited action.");
        isAwaitingStateMachineStartup = true;
    } else if (!Core::States->IsStarted()) {
        Log::Info("Activity awaiting for state machine startup.");
        isAwaitingStateMachineStartup = true;
    } else if (Core::States->IsSwitchingState()) {
        Log::Info("Activity awaiting for end of state transition.");
        isAwaitingStateTransition = true;
    } else {
        EnterState();
    }
}

void ActivityService::EnterState() {
    if (config->activityStateKey.empty()) {
        Log::Error("Activity State in activity config is not configured. Check ActivityConfig.");
        return;
    }
    Log::InfoFormat("Enter ActivityState '{0}'", config->activityStateKey);
    Core::States->EnterState(config->activityStateKey);
}

void ActivityService::StatesOnStartSucceeded() {
    // Goes through all checks again instead of entering directly, because a transition may be
    // running right after the start. The exchange makes sure that one request is served once.
    if (std::exchange(isAwaitingStateMachineStartup, false)) EnterActivityState();
}

void ActivityService::StatesOnActiveStateChanged(States::IState* previous, States::IState* current) {
    // Changes in the middle of a transition are ignored; what follows must see the state in which
    // the transition ended.
    if (Core::States->IsSwitchingState() || Core::IsDeinitializing()) return;
    if (std::exchange(isAwaitingStateTransition, false)) {
        if (std::exchange(wasActivityStateAborted, false)) {
            // ActivityStateExited() had hidden the window. It returns before the state is entered,
            // so the user does not see the transition without it.
            if (auto window = FindWindow()) window->ShowWithoutTransition();
        }
        EnterState();
        return;
    }
    // The activity state became active, either because of Enter() or because the state that had interrupted
    // it has ended. In both cases, `activityState` must be set, so that the last Exit() can leave the state.
    auto isExpected = isEntering || entered.IsLocked();
    if (!current || !isExpected || current->Identifier() != config->activityStateKey) return;
    Log::InfoFormat("ActivityState became active over '{0}'", previous ? previous->Identifier() : "");
    OnActivityStateBecameActive(*current);
}

void ActivityService::OnActivityStateBecameActive(States::IState& state) {
    if (!entered.IsLocked() && !isAwaitingStateTransitionDuringExit) {
        Log::Warning(
            "Activity State became active without use of Core.Activity service. This is not recommended."
            "Use 'Core.Activity.Enter' instead of manipulating ActivityState yourself.");
        return;
    }
    // The check avoids a second subscription if the same state is reported again while it is still
    // stored.
    if (!activityState) {
        activityState = &state;
        stateExited = state.Exited().Add([this](States::IState&) { ActivityStateExited(); });
    }
    // An exit came during the transition. `activityState` had to be set above first, because
    // HideActivityAndExitState() takes from it the state to leave.
    if (std::exchange(isAwaitingStateTransitionDuringExit, false)) {
        isAwaitingStateTransition = false;
        if (isEntering) FinishEntering(false);
        HideActivityAndExitState(lastExitWithTransition);
        return;
    }
    ShowActivityWindow([this] { FinishEntering(true); }, [this] { HandleCanceledStateWindowShow(); });
}

void ActivityService::HandleCanceledStateWindowShow() {
    // The activity state was interrupted by another state. The overlay is shown again when the activity state
    // resumes.
    auto wasInterrupted = !activityState && entered.IsLocked();
    if (wasInterrupted) return;
    HandleCanceledActivityWindowShow();
    // The member is emptied before the call, since ExitState() can lead back into
    // ActivityStateExited().
    if (auto state = std::exchange(activityState, nullptr)) Core::States->ExitState(*state);
}

void ActivityService::ActivityStateExited() {
    stateExited.Disconnect();
    activityState = nullptr;
    // With the counter at 0, the state was left on purpose and nothing remains to be done.
    // Otherwise another state has interrupted it: both flags are set, and the next finished
    // transition shows the window and enters the state again.
    if (!entered.IsLocked()) return;
    Log::Info("ActivityState exited. It will be resumed once next state is loaded.");
    wasActivityStateAborted = isAwaitingStateTransition = true;
    // Hidden without a transition, so that the overlay does not linger over the state that
    // interrupted it.
    if (auto window = FindWindow()) window->HideWithoutTransition();
}

void RegisterActivityService(TypeRegistry& types) {
    types.Add<ActivityConfig>("Veltrane.ActivityConfig");
    types.AddInterface<IActivityService, ICoreService>("Veltrane.IActivityService");
    types.Add<ActivityService, AsyncCoreService, IActivityService>("Veltrane.ActivityService");
}

}  // namespace Veltrane
