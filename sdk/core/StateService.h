#pragma once

#include <functional>
#include <string>

#include "platform/core/Signal.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceSlot.h"

namespace Veltrane::States {

class IState {
public:
    virtual ~IState() = default;
    virtual const std::string& Identifier() const = 0;
    virtual Signal<IState&>& Exited() = 0;
};

/// Previous and current state; either may be none.
using StateSwitchAction = Action<IState*, IState*>;

/// The game's states. A game may bring such a service; the SDK has none of its own and asks no more than
/// this.
class IStateService : public virtual ICoreService {
public:
    virtual void StartUp() = 0;
    virtual void ShutDown(std::function<void()> callback) = 0;
    virtual void ProcessBackRequest() = 0;

    virtual bool IsStarted() const = 0;
    virtual bool IsShuttingDown() const = 0;
    virtual bool IsSwitchingState() const = 0;
    virtual void EnterState(const std::string& identifier) = 0;
    virtual void ExitState(IState& state) = 0;
    virtual Signal<>& StartSucceeded() = 0;
    // Both call a StateSwitchAction
    Signal<IState*, IState*> ActiveStateWillChange;
    virtual Signal<IState*, IState*>& ActiveStateChanged() = 0;
    Signal<> StateLoaded;

    static void Describe(TypeBuilder<IStateService>& type);
};

}  // namespace Veltrane::States

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::States::IStateService> States;
}
