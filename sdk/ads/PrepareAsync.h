#pragma once

#include <memory>
#include <string>

#include "platform/core/Task.h"
#include "sdk/ads/IAdUnitProvider.h"

namespace Veltrane::Advertisements {

/// Lets the provider prepare, and waits for its first report or the configured timeout. True when it has
/// reported, whatever it said, or is ready: ask it by IsReady(). False when it stayed silent, when the token
/// was cancelled, and for no provider.
Task<bool> PrepareAsync(std::shared_ptr<IAdProvider> provider, std::string placement,
                        CancellationToken token);

Task<> NextTurn();               ///< ends in the next turn of the main thread
std::string TimeSinceStartup();  ///< for logs

}  // namespace Veltrane::Advertisements
