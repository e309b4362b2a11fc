#pragma once

#include <memory>
#include <string>

#include "platform/core/Task.h"
#include "sdk/ads/IAdUnitProvider.h"

namespace Veltrane::Advertisements {

/// Decides which of an ad unit's providers serves the next advertisement. One for each controller.
template <class T>
class ISelector {
public:
    virtual ~ISelector() = default;

    /// None when nobody can. Immediate: a show waits for it. The providers outlive the task. It gives up when
    /// the token is cancelled, with none or as cancelled.
    virtual Task<std::shared_ptr<IAdUnitProvider<T>>> SelectProvider(AdUnitProviders<T> providers,
                                                                     std::string placement, bool immediate,
                                                                     CancellationToken token) = 0;
    virtual void OnFinished(const std::shared_ptr<T>& /*result*/) {}  ///< after each show, failed ones too
};

}  // namespace Veltrane::Advertisements
