#pragma once

#include "sdk/crosspromo/Targets.h"

namespace Veltrane::CrossPromo {

/// Sends each link once, one after the other. Nothing is kept of those that fail.
class WebRequestImpressionTarget : public IImpressionTarget {
public:
    int32_t Priority() const override { return 1; }
    void Initialize() override {}
    void Deinitialize() override {}
    Task<bool> ExecuteImpression(AdUnit adUnit, IAdInfo& adInfo) override;
    Task<bool> ExecuteImpression(IAdInfo& adInfo, std::vector<std::string> impressionEndpoints) override;
    Task<bool> ExecuteImpression(IAdInfo& adInfo, std::vector<std::string> impressionEndpoints,
                                 bool processUrls) override;
};

/// For when no link got through that way: tries again and again, and keeps what can't be delivered.
class DefaultImpressionTarget : public IImpressionTarget {
public:
    int32_t Priority() const override { return 0; }
    void Initialize() override {}
    void Deinitialize() override {}
    Task<bool> ExecuteImpression(AdUnit adUnit, IAdInfo& adInfo) override;
    Task<bool> ExecuteImpression(IAdInfo& adInfo, std::vector<std::string> trackingUrls) override;
    Task<bool> ExecuteImpression(IAdInfo& adInfo, std::vector<std::string> trackingUrls,
                                 bool processUrls) override;
};

}  // namespace Veltrane::CrossPromo
