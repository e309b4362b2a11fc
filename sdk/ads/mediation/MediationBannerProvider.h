#pragma once

#include "sdk/ads/AdResult.h"
#include "sdk/ads/mediation/MediationProviderBase.h"

namespace Veltrane::Advertisements::Mediation {

/// Shows the mediation library's banner, of which there is only one. The banner is loaded hidden. A request
/// to show it waits until it is loaded.
class MediationBannerProvider : public MediationProviderBase<IBannerAdResult>,
                                public IHideableAdProvider,
                                public IDestroyableAdProvider {
public:
    bool IsReady() const override { return true; }  ///< Show() loads the banner if needed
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
    bool loadFailed = false;  ///< loading the banner has failed; the next Show() tries again
    /// Hide() was called after the last Show(): hide the banner when it is loaded.
    bool hideRequested = false;
};

}  // namespace Veltrane::Advertisements::Mediation
