#pragma once

#include <memory>
#include <string>

#include "platform/core/Task.h"
#include "sdk/ads/IAdUnitProvider.h"

namespace Veltrane::Advertisements {

class AdvertisementsExtensions {
public:
    /// Calls the provider's Prepare() and waits for its answer, at most timeoutPrepareAfterMs. Returns the
    /// provider if it is ready or has answered. The answer may also be a failure or an exception: check
    /// IsReady(). Returns null after the timeout, if the token was cancelled, or if the provider is null.
    static Task<IAdProvider*> PrepareAsync(std::shared_ptr<IAdProvider> provider, std::string placement,
                                           CancellationToken token);
    [[deprecated("Use PrepareAsync with a cancellation token instead.")]]
    static Task<IAdProvider*> PrepareAsync(std::shared_ptr<IAdProvider> provider, std::string placement) {
        return PrepareAsync(std::move(provider), std::move(placement), CancellationToken());
    }
};

Task<> NextTurn();               ///< ends in the next MainThread::Run(), which comes once per frame
std::string TimeSinceStartup();  ///< the time for log messages: "(time=12.34s)"

}  // namespace Veltrane::Advertisements
