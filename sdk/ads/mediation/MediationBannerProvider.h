#pragma once

#include "sdk/ads/AdResult.h"
#include "sdk/ads/mediation/MediationProviderBase.h"

namespace Veltrane::Advertisements::Mediation {

/// The kit's one banner, which it loads unseen. A request to show it waits for that.
class MediationBannerProvider : public MediationProviderBase<IBannerAdResult>,
                                public IHideableAdProvider,
                                public IDestroyableAdProvider {
public:
    bool IsReady() const override { return true; }
    void Hide() override;
    void Destroy() override;

protected:
    std::shared_ptr<IBannerAdResult> CreateResult(const std::string& placement) override {
        return std::make_shared<BannerAdResult>(placement);
    }
    void PrepareInternal(const std::string& placement) override;
    void ShowInternal(const std::string& placement) override;
    void BindEvents() override;

private:
    void OnLoaded(const MediationKit::Ad& ad);

    bool bannerLoaded = false;
    bool showAfterLoad = false;
    bool loadFailed = false;     ///< and nobody has asked again
    bool hideRequested = false;  ///< until the next request to show it
};

}  // namespace Veltrane::Advertisements::Mediation
