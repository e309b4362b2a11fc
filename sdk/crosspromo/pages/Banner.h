#pragma once

#include "sdk/crosspromo/AdUnitControllerBase.h"
#include "sdk/crosspromo/pages/CampaignAd.h"

namespace Veltrane::CrossPromo {

/// An advertisement as a strip at the edge of the screen. It can be hidden and shown again until it is
/// destroyed. While a full-screen advertisement is shown, Show() fails.
class Banner : public CampaignAd {
public:
    static constexpr AdUnit Unit = AdUnit::Banner;

    Banner(CrossPromo::DisplayedAdInfo adInfo, std::string localHostAssetUrl,
           std::string localContentAssetUrl);
    void Show() override;
    void Click() override;
    void Hide() override;
    void Destroy() override;
    void MarkDestroyed() { isDestroyed = true; }  ///< called when another banner has replaced this one
    /// Called when the plug-in has shown the banner or failed to show it.
    void OnBannerExecuted(bool success);

protected:
    AdUnit UnitOfThis() const override { return Unit; }

private:
    std::string localHostAssetUrl, localContentAssetUrl;
};

/// Controller of the ad unit Banner. It also receives the events of the plug-in's banners.
class BannerController : public AdUnitControllerBase {
public:
    static void Describe(TypeBuilder<BannerController>& type);
    ~BannerController() override { Forget(); }

    void Initialize() override { controller = this; }
    void Deinitialize() override { Forget(); }
    std::shared_ptr<IAd> GetAdForPlacement(const std::string& placement) override;
    /// Leaves out videos, because a banner can only show pictures.
    void SetWaterfallsData(const std::vector<WaterfallEntry>& entries) override;
    static void HandleAdEvent(const std::string& adId, const std::string& eventId, const std::string& data);

protected:
    AdUnit SupportedAdUnit() const override { return AdUnit::Banner; }

private:
    void Forget() {
        if (controller == this) controller = nullptr;
    }
    void Handle(const std::string& adId, const std::string& eventId, const std::string& data);

    AdRegistry<Banner> banners;  ///< a banner is removed when the plug-in has unloaded it
    /// The controller that receives the plug-in's events.
    static inline BannerController* controller = nullptr;
};

}  // namespace Veltrane::CrossPromo
