#pragma once

#include "platform/core/Task.h"
#include "sdk/crosspromo/DisplayedAdInfo.h"

namespace Veltrane::CrossPromo {

// CrossPromoService creates an object of each registered class that implements one of these interfaces. For a
// click or an impression, it calls them one after the other, the highest priority first, until one of them
// returns true. `adInfo` lives until the task has ended.

/// Handles clicks on advertisements, for example by opening an app store.
class IClickTarget {
public:
    virtual ~IClickTarget() = default;
    virtual int32_t Priority() const = 0;
    virtual void Initialize() = 0;
    virtual void Deinitialize() = 0;
    virtual Task<bool> ExecuteClick(AdUnit adUnit, IAdInfo& adInfo) = 0;
    /// Handles a click on one app of an advertisement that promotes several.
    virtual Task<bool> ExecuteClick(AdUnit adUnit, IAdInfo& adInfo, std::string appId,
                                    std::vector<std::string> trackingEndpoints) = 0;
};

/// Reports that an advertisement was seen, by requesting its tracking links.
class IImpressionTarget {
public:
    virtual ~IImpressionTarget() = default;
    virtual int32_t Priority() const = 0;
    virtual void Initialize() = 0;
    virtual void Deinitialize() = 0;
    virtual Task<bool> ExecuteImpression(AdUnit adUnit, IAdInfo& adInfo) = 0;
    virtual Task<bool> ExecuteImpression(IAdInfo& adInfo, std::vector<std::string> impressionEndpoints) = 0;
    /// If `processUrls` is true, macros like "{REGION}" in the links are replaced first.
    virtual Task<bool> ExecuteImpression(IAdInfo& adInfo, std::vector<std::string> impressionEndpoints,
                                         bool processUrls) = 0;
};

}  // namespace Veltrane::CrossPromo
