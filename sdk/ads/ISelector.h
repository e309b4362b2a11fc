#pragma once

#include <memory>
#include <string>

#include "platform/core/Task.h"
#include "sdk/ads/IAdUnitProvider.h"

namespace Veltrane::Advertisements {

/// Decides which of an ad unit's providers shows the next advertisement. Each controller has its own
/// selector.
template <class T>
class ISelector {
public:
    virtual ~ISelector() = default;

    /// Returns the chosen provider, or null if there is none. `immediate` is true if a show is waiting for
    /// the choice: the selector may then prefer a provider that is ready now. The providers stay alive until
    /// the task has ended. When the token is cancelled, the task ends early, with null or TaskCancelled.
    virtual Task<std::shared_ptr<IAdUnitProvider<T>>> SelectProvider(AdUnitProviders<T> providers,
                                                                     std::string placement, bool immediate,
                                                                     CancellationToken token) = 0;
    /// Called after each show, even if it failed.
    virtual void OnFinished(const std::shared_ptr<T>& /*result*/) {}
};

}  // namespace Veltrane::Advertisements
