#pragma once

#include "sdk/ads/AdState.h"

namespace Veltrane::Advertisements {

/// Base of providers: stores the state and raises StateChanged.
class StateEventBase : public virtual IAdState {
public:
    AdState State() const override { return state; }

protected:
    /// Sets the state and raises StateChanged. If a listener throws, the remaining listeners aren't called: a
    /// std::logic_error is logged, other exceptions reach the caller. Each change is logged if the
    /// configuration sets debugProviderStateChanges.
    void SetState(AdState newState);
    void SetStateWithoutNotify(AdState newState);

private:
    AdState state = AdState::PreInitialization;
};

}  // namespace Veltrane::Advertisements
