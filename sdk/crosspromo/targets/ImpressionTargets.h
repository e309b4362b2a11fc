#pragma once

#include "sdk/crosspromo/Targets.h"

namespace Veltrane::CrossPromo {

/// Requests each tracking link once, one after the other. Links that fail aren't tried again.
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

/// Used if all links failed in WebRequestImpressionTarget. Requests each link again and again until the
/// server answers, see NetworkHandler.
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
