#pragma once

#include "platform/scene/Component.h"
#include "sdk/crosspromo/CrossPromoService.h"

/// Shows our own campaigns at a press, whatever the partner has: the keys of the scene Promotion call it. The
/// campaigns come from ./serve --campaigns.
class PromotionKeys : public platform::Component {
public:
    static void Describe(platform::TypeBuilder<PromotionKeys>& type);

    void Banner();  ///< and away with it at the next press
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
