#pragma once

#include "platform/core/Task.h"
#include "sdk/crosspromo/DisplayedAdInfo.h"

namespace Veltrane::CrossPromo {

// The service makes one of each registered class and asks them in turn, the highest priority first, until
// one has done it. The information lives until the task has ended.

/// Carries out clicks.
class IClickTarget {
public:
    virtual ~IClickTarget() = default;
    virtual int32_t Priority() const = 0;
    virtual void Initialize() = 0;
    virtual void Deinitialize() = 0;
    virtual Task<bool> ExecuteClick(AdUnit adUnit, IAdInfo& adInfo) = 0;
    /// On one app of an advertisement for several.
    virtual Task<bool> ExecuteClick(AdUnit adUnit, IAdInfo& adInfo, std::string appId,
                                    std::vector<std::string> trackingEndpoints) = 0;
};

/// Tells advertisers that an advertisement was seen.
class IImpressionTarget {
public:
    virtual ~IImpressionTarget() = default;
    virtual int32_t Priority() const = 0;
    virtual void Initialize() = 0;
    virtual void Deinitialize() = 0;
    virtual Task<bool> ExecuteImpression(AdUnit adUnit, IAdInfo& adInfo) = 0;
    virtual Task<bool> ExecuteImpression(IAdInfo& adInfo, std::vector<std::string> impressionEndpoints) = 0;
    virtual Task<bool> ExecuteImpression(IAdInfo& adInfo, std::vector<std::string> impressionEndpoints,
                                         bool processUrls) = 0;
};

}  // namespace Veltrane::CrossPromo
