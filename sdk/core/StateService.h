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

/// A handler that gets the previous and the current state. Either may be null.
using StateSwitchAction = Action<IState*, IState*>;

/// Manages the states of a game, for example menu and play. The SDK has no implementation: a game may provide
/// one. This interface contains only what the SDK needs.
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
    // Both signals pass the previous and the current state, see StateSwitchAction
    Signal<IState*, IState*> ActiveStateWillChange;
    virtual Signal<IState*, IState*>& ActiveStateChanged() = 0;
    Signal<> StateLoaded;

    static void Describe(TypeBuilder<IStateService>& type);
};

}  // namespace Veltrane::States

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::States::IStateService> States;
}
