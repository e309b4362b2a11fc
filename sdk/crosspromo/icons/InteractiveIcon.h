#pragma once

#include "sdk/crosspromo/AdUnitControllerBase.h"
#include "sdk/crosspromo/icons/IconDisplay.h"
#include "sdk/crosspromo/pages/CampaignAd.h"

namespace Veltrane::CrossPromo {

/// An advertisement that is an icon among the controls of our game. Until it is destroyed, no other icon
/// promotes the same app.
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
    /// False, because the controller already advances the queue when it creates the icon.
    bool AdvancesQueue() const override { return false; }

private:
    void OnIconDisplayed(bool success);

    std::string asset;
    std::unique_ptr<IconDisplay> iconDisplay;
    bool isVisible = false;
};

/// Creates the icons, each for another app.
class InteractiveIconsController : public AdUnitControllerBase {
public:
    static void Describe(TypeBuilder<InteractiveIconsController>& type);
    /// Returns an icon for the next app in the queue that no other icon promotes, or null if there is none.
    std::shared_ptr<IAd> GetAdForPlacement(const std::string& placement) override;

protected:
    AdUnit SupportedAdUnit() const override { return AdUnit::InteractiveIcon; }

private:
    AdRegistry<InteractiveIcon> icons;
};

}  // namespace Veltrane::CrossPromo
