#pragma once

#include "sdk/crosspromo/AdUnitControllerBase.h"
#include "sdk/crosspromo/pages/CampaignAd.h"

namespace Veltrane::CrossPromo {

/// A strip at the screen's edge, never over a page that covers the screen. It can be hidden and shown again
/// until it is destroyed.
class Banner : public CampaignAd {
public:
    static constexpr AdUnit Unit = AdUnit::Banner;

    Banner(CrossPromo::DisplayedAdInfo adInfo, std::string localHostAssetUrl,
           std::string localContentAssetUrl);
    void Show() override;
    void Click() override;
    void Hide() override;
    void Destroy() override;
    void MarkDestroyed() { isDestroyed = true; }  ///< another one took its place
    void OnBannerExecuted(bool success);

protected:
    AdUnit UnitOfThis() const override { return Unit; }

private:
    std::string localHostAssetUrl, localContentAssetUrl;
};

class BannerController : public AdUnitControllerBase {
public:
    static void Describe(TypeBuilder<BannerController>& type);
    ~BannerController() override { Forget(); }

    void Initialize() override { controller = this; }
    void Deinitialize() override { Forget(); }
    std::shared_ptr<IAd> GetAdForPlacement(const std::string& placement) override;
    /// Leaves out films, which a banner can't play.
    void SetWaterfallsData(const std::vector<WaterfallEntry>& entries) override;
    static void HandleAdEvent(const std::string& adId, const std::string& eventId, const std::string& data);

protected:
    AdUnit SupportedAdUnit() const override { return AdUnit::Banner; }

private:
    void Forget() {
        if (controller == this) controller = nullptr;
    }
    void Handle(const std::string& adId, const std::string& eventId, const std::string& data);

    LivingAds<Banner> banners;                             ///< until the plug-in has unloaded them
    static inline BannerController* controller = nullptr;  ///< hears of the plug-in's events
};

}  // namespace Veltrane::CrossPromo
