#pragma once

#include <memory>
#include <string>

#include "platform/core/Task.h"
#include "sdk/ads/IAdUnitProvider.h"

namespace Veltrane::Advertisements {

/// Calls the provider's Prepare() and waits for its answer, at most timeoutPrepareAfterMs. Returns true if
/// the provider is ready or has answered. The answer may also be a failure or an exception: check IsReady().
/// Returns false after the timeout, if the token was cancelled, or if the provider is null.
Task<bool> PrepareAsync(std::shared_ptr<IAdProvider> provider, std::string placement,
                        CancellationToken token);

Task<> NextTurn();               ///< ends in the next MainThread::Run(), which comes once per frame
std::string TimeSinceStartup();  ///< the time for log messages: "(time=12.34s)"

}  // namespace Veltrane::Advertisements
