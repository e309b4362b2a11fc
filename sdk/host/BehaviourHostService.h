#pragma once

#include <utility>
#include <vector>

#include "platform/scene/Component.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/util/ThreadUtility.h"

namespace Veltrane::Host {

/// Raises a signal for each callback that it gets as a component. If a handler throws, the others are still
/// called, because one of them saves the player's progress.
class HostComponent : public Component {
public:
    Signal<> FrameUpdateEvent;
    Signal<> LateFrameUpdateEvent;
    Signal<bool> ApplicationPauseEvent;
    Signal<bool> ApplicationFocusEvent;
    Signal<> ApplicationQuitEvent;
    Signal<> DisableEvent;

    void OnFrame() override;
    void OnLateFrame() override { LateFrameUpdateEvent.RaiseLogged(ListenerError); }
    void OnApplicationPause(bool isPaused) override {
        ApplicationPauseEvent.RaiseLogged(ListenerError, isPaused);
    }
    void OnApplicationFocus(bool hasFocus) override {
        ApplicationFocusEvent.RaiseLogged(ListenerError, hasFocus);
    }
    void OnApplicationQuit() override { ApplicationQuitEvent.RaiseLogged(ListenerError); }
    void OnDisable() override { DisableEvent.RaiseLogged(ListenerError); }

private:
    static constexpr std::string_view ListenerError = "Error in a handler of the behaviour host: ";
};

class BehaviourHostService : public CoreService, public BehaviourHost {
public:
    BehaviourHostService();
    ~BehaviourHostService() override { Deinitialize(); }

    Signal<>& FrameUpdate() override { return Host().FrameUpdateEvent; }
    Signal<>& LateFrameUpdate() override { return Host().LateFrameUpdateEvent; }
    Signal<bool>& ApplicationPause() override { return Host().ApplicationPauseEvent; }
    Signal<bool>& ApplicationFocus() override { return Host().ApplicationFocusEvent; }
    Signal<>& ApplicationQuit() override { return Host().ApplicationQuitEvent; }
    Signal<>& Disable() override { return Host().DisableEvent; }

    void InvokeAfterRealtime(Action<> callback, float time) override;
    void InvokeAfter(Action<> callback, float time) override;
    void CancelInvokeAfter(const Action<>& callback) override;
    Routine StartRoutine(Routine routine) override;
    Routine StartRoutine(Routine routine, std::function<void(const Routine&)> callback) override;
    void StopRoutine(const Routine& routine) override;

    static void Describe(TypeBuilder<BehaviourHostService>& type);

protected:
    void Initialize() override;
    void Deinitialize() override;

private:
    /// Throws NotSupportedError before Initialize(). After Deinitialize(), it still returns the destroyed
    /// component: handlers can be added to it, but are never called.
    HostComponent& Host() const;
    Routine RunAndCall(Routine routine, std::function<void(const Routine&)> callback);
    void CallAfter(Action<> callback, float time, float (Clock::*delta)() const);

    Ref<HostComponent> behaviour;
    Utility::DispatchHold dispatch;
    /// Each routine that has a callback, with the routine that waits for its end. There are only a few at a
    /// time, so a list is enough.
    std::vector<std::pair<Routine, Routine>> callbackRoutinesMap;
    /// The callbacks of delayed calls, each with the routine that waits for its time. Of equal callbacks,
    /// only the one that was requested last is listed.
    std::vector<std::pair<Action<>, Routine>> invokeAfterCallbackMap;
};

}  // namespace Veltrane::Host
