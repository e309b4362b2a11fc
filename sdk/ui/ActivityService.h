#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <vector>

#include "sdk/config/ConfigNode.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceSlot.h"
#include "sdk/core/StateService.h"
#include "sdk/ui/CallArgs.h"
#include "sdk/util/Semaphore.h"

namespace Veltrane {

namespace UI {
class IActivityWindow;
}

/// The configuration of the ActivityService.
class ActivityConfig : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "activityConfig";
    static void Describe(TypeBuilder<ActivityConfig>& type);
    std::string_view Key() const override { return ConfigKey; }

    /// Name of the game state that is active while the ActivityService blocks the player's input.
    std::string activityStateKey = "activity";
};

/// Blocks the player's input while the program is busy: the first Enter() shows an overlay (ActivityWindow),
/// and the last Exit() hides it. Each callback is called once: with true when this is done, with false when
/// it has failed or was cancelled.
class IActivityService : public virtual ICoreService {
public:
    using Callback = std::function<void(bool succeeded)>;
    static void Describe(TypeBuilder<IActivityService>& type);

    virtual bool IsEntered() const = 0;
    virtual void Enter(bool withTransition = true, Callback callback = {}) = 0;
    virtual void Exit(bool withTransition = true, Callback callback = {}) = 0;
    // Templates, because a lambda without captures would also convert to the bool `withTransition`.
    template <std::invocable<bool> Function>
    void Enter(Function callback) {
        Enter(true, Callback(std::move(callback)));
    }
    template <std::invocable<bool> Function>
    void Exit(Function callback) {
        Exit(true, Callback(std::move(callback)));
    }
};

class ActivityService : public AsyncCoreService, public virtual IActivityService {
public:
    static void Describe(TypeBuilder<ActivityService>& type);

    using IActivityService::Enter;
    using IActivityService::Exit;
    bool IsEntered() const override { return entered.IsLocked(); }
    void Enter(bool withTransition, Callback callback) override;
    void Exit(bool withTransition, Callback callback) override;

protected:
    void Initialize(std::function<void(bool)> callback) override;
    void Deinitialize(std::function<void()> callback) override;

private:
    using Step = std::function<void()>;

    void FinishEntering(bool result);
    void CallExitCallbacks(bool result);
    void ShowActivityWindow(Step success, Step fail);
    void HideActivityWindow(bool withTransition, Step success, Step fail);
    void HandleCanceledActivityWindowShow();
    void HideActivityAndExitState(bool withTransition);
    void ShowAgainIfEntered();

    // Used only if there is a StateService: the overlay is then shown while the activity state is active.
    void EnterActivityState();
    void EnterState();
    void StatesOnStartSucceeded();
    void StatesOnActiveStateChanged(States::IState* previous, States::IState* current);
    void OnActivityStateBecameActive(States::IState& state);
    void ActivityStateExited();
    void HandleCanceledStateWindowShow();

    std::shared_ptr<ActivityConfig> config;
    Semaphore entered;
    std::vector<Callback> enterCallbacks, exitCallbacks;
    std::vector<ScopedConnection> connections;
    ScopedConnection stateExited;
    States::IState* activityState = nullptr;  ///< null while the activity state isn't active
    bool enterWithTransition = true;
    bool lastExitWithTransition = true;
    /// True from the first Enter() until the overlay is visible or has failed to show.
    bool isEntering = false;
    bool isAwaitingStateTransition = false;
    bool isAwaitingStateMachineStartup = false;
    bool isAwaitingStateTransitionDuringExit = false;
    bool wasActivityStateAborted = false;
};

}  // namespace Veltrane

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::IActivityService> Activity;
}
