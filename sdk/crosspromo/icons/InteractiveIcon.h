#pragma once

#include "sdk/crosspromo/AdUnitControllerBase.h"
#include "sdk/crosspromo/icons/IconDisplay.h"
#include "sdk/crosspromo/pages/CampaignAd.h"

namespace Veltrane::CrossPromo {

/// A game's icon among the game's own controls. As long as it isn't destroyed no other one shows that game.
class InteractiveIcon : public CampaignAd {
public:
    static constexpr AdUnit Unit = AdUnit::InteractiveIcon;

    InteractiveIcon(std::string assetUrl, CrossPromo::DisplayedAdInfo adInfo);

    void Show() override;
    void Click() override;
    void Hide() override;
    void Destroy() override;

    std::shared_ptr<Picture> Tex() const { return iconDisplay ? iconDisplay->Tex() : nullptr; }
    bool IsReady() const { return Tex() != nullptr; }
    bool IsVisible() const { return isVisible; }
    bool IsUnloaded() const { return isDestroyed; }
    const std::string& PromotedAppId() const { return currentlyDisplayedAdInfo.promotedAppId; }

protected:
    AdUnit UnitOfThis() const override { return Unit; }
    bool AdvancesQueue() const override { return false; }  ///< it did when the icon was made

private:
    void OnIconDisplayed(bool success);

    std::string asset;
    std::unique_ptr<IconDisplay> iconDisplay;
    bool isVisible = false;
};

class InteractiveIconsController : public AdUnitControllerBase {
public:
    static void Describe(TypeBuilder<InteractiveIconsController>& type);
    /// Of the first game in the queue that no living icon shows.
    std::shared_ptr<IAd> GetAdForPlacement(const std::string& placement) override;

protected:
    AdUnit SupportedAdUnit() const override { return AdUnit::InteractiveIcon; }

private:
    LivingAds<InteractiveIcon> icons;
};

}  // namespace Veltrane::CrossPromo
