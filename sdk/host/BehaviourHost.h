#pragma once

#include <functional>

#include "platform/core/Action.h"
#include "platform/core/Routine.h"
#include "platform/core/Signal.h"
#include "platform/core/TypeOf.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceSlot.h"

namespace Veltrane::Host {

/// Gives services the callbacks, routines and delayed calls that scene objects have. Use it on the main
/// thread only, except to add and remove handlers. Before the service is initialised, the functions that
/// return a signal throw NotSupportedError, and routines and delayed calls are ignored.
class IBehaviourHostService : public virtual ICoreService {
public:
    /// Raised in each frame, before the calls that other threads have queued in ThreadUtility.
    virtual Signal<>& FrameUpdate() = 0;
    virtual Signal<>& LateFrameUpdate() = 0;
    virtual Signal<bool>& ApplicationPause() = 0;  ///< the argument is true when the application pauses
    /// The argument is true when the application gets the focus.
    virtual Signal<bool>& ApplicationFocus() = 0;
    virtual Signal<>& ApplicationQuit() = 0;
    virtual Signal<>& Disable() = 0;  ///< raised when the host's scene object is deactivated or destroyed

    /// Calls the callback after `time` seconds of real time, in the next frame at the earliest.
    virtual void InvokeAfterRealtime(Action<> callback, float time) = 0;
    /// Like InvokeAfterRealtime(), but with seconds of game time, which the game can slow down or stop.
    virtual void InvokeAfter(Action<> callback, float time) = 0;
    /// Cancels the delayed call of this callback. If several calls of the same callback are waiting, only the
    /// one requested last can be cancelled, and none after the first of them has happened.
    virtual void CancelInvokeAfter(const Action<>& callback) = 0;

    /// Starts the routine and returns it. Returns an empty routine if the service isn't initialised.
    virtual Routine StartRoutine(Routine routine) = 0;
    /// Starts the routine, and calls `callback` when it has finished. Returns a second routine, which waits
    /// for the end of the first one.
    virtual Routine StartRoutine(Routine routine, std::function<void(const Routine&)> callback) = 0;
    /// Stops a routine and doesn't call its callback. `routine` must be the routine that was passed to
    /// StartRoutine(), not the second one that waits for its end.
    virtual void StopRoutine(const Routine& routine) = 0;

    static void Describe(TypeBuilder<IBehaviourHostService>& type);
};

class BehaviourHost : public virtual IBehaviourHostService {};

}  // namespace Veltrane::Host

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::Host::IBehaviourHostService> BehaviourHost;
}
