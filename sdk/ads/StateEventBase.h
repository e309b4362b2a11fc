#pragma once

#include "sdk/ads/AdState.h"

namespace Veltrane::Advertisements {

/// Keeps a provider's state and tells of it.
class StateEventBase : public virtual IAdState {
public:
    AdState State() const override { return state; }

protected:
    /// Logged when the configuration wants that. A std::logic_error of a listener ends the telling only.
    void SetState(AdState newState);
    void SetStateWithoutNotify(AdState newState);

private:
    AdState state = AdState::PreInitialization;
};

}  // namespace Veltrane::Advertisements
