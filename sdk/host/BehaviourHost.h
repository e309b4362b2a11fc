#pragma once

#include <functional>

#include "platform/core/Action.h"
#include "platform/core/Routine.h"
#include "platform/core/Signal.h"
#include "platform/core/TypeOf.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceSlot.h"

namespace Veltrane::Host {

/// What services take part in frames through, since they are no scene objects. Main thread only; handlers can
/// come and go on any. Before the service is initialised the signals can't be had and nothing starts.
class IBehaviourHostService : public virtual ICoreService {
public:
    virtual Signal<>& FrameUpdate() = 0;  ///< then come the calls from other threads, see ThreadUtility
    virtual Signal<>& LateFrameUpdate() = 0;
    virtual Signal<bool>& ApplicationPause() = 0;  ///< true: it pauses
    virtual Signal<bool>& ApplicationFocus() = 0;  ///< true: it has the focus
    virtual Signal<>& ApplicationQuit() = 0;
    virtual Signal<>& Disable() = 0;  ///< of the host, also when it ends

    // Seconds, of real or of game time. Calls in the next frame at the earliest.
    virtual void InvokeAfterRealtime(Action<> callback, float time) = 0;
    virtual void InvokeAfter(Action<> callback, float time) = 0;
    /// Of several calls of an equal callback that wait, the one asked for last; none any more once one has
    /// run.
    virtual void CancelInvokeAfter(const Action<>& callback) = 0;

    /// Returns what is running now: the routine, or with a callback one that waits for its end. None when
    /// nothing was started.
    virtual Routine StartRoutine(Routine routine) = 0;
    virtual Routine StartRoutine(Routine routine, std::function<void(const Routine&)> callback) = 0;
    virtual void StopRoutine(const Routine& routine) = 0;  ///< its callback does not come

    static void Describe(TypeBuilder<IBehaviourHostService>& type);
};

class BehaviourHost : public virtual IBehaviourHostService {};

}  // namespace Veltrane::Host

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::Host::IBehaviourHostService> BehaviourHost;
}
