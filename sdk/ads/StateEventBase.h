#pragma once

#include "sdk/ads/AdState.h"

namespace Veltrane::Advertisements {

/// Base of providers: stores the state and raises StateChanged.
class StateEventBase : public virtual IAdState {
public:
    AdState State() const override { return state; }

protected:
    /// Sets the state and raises StateChanged. If a listener throws a std::logic_error, it is logged and the
    /// remaining listeners aren't called. With debugProviderStateChanges, each change is logged.
    void SetState(AdState newState);
    void SetStateWithoutNotify(AdState newState);

private:
    AdState state = AdState::PreInitialization;
};

}  // namespace Veltrane::Advertisements
