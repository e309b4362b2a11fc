#pragma once

#include "platform/scene/Component.h"
#include "sdk/crosspromo/CrossPromoService.h"

/// The buttons of the scene "Workbench/Promotion", which show each kind of our own advertisements. The server
/// ./serve --campaigns must run, because the advertisements come from there.
class PromotionKeys : public platform::Component {
public:
    static void Describe(platform::TypeBuilder<PromotionKeys>& type);

    void Banner();  ///< shows the banner, or hides it if it is shown
    void Interstitial() { Show(AdUnit::Interstitial); }
    void Rewarded() { Show(AdUnit::Rewarded); }
    void MoreGames() { Show(AdUnit::MoreGames); }

    void OnDestroy() override { HideBanner(); }

private:
    using AdUnit = Veltrane::CrossPromo::AdUnit;
    std::shared_ptr<Veltrane::CrossPromo::IAd> Show(AdUnit unit);
    void HideBanner();

    std::shared_ptr<Veltrane::CrossPromo::IAd> banner;
};
