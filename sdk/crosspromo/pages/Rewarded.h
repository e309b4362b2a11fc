#pragma once

#include "sdk/crosspromo/pages/FullscreenPage.h"

namespace Veltrane::CrossPromo {

/// Pays when the plug-in says that the player has seen enough of it.
class Rewarded : public FullscreenPage {
public:
    static constexpr AdUnit Unit = AdUnit::Rewarded;
    static const Kind PageKind;

    Rewarded(CrossPromo::DisplayedAdInfo adInfo, std::string hostUrl, std::string contentUrl)
        : FullscreenPage(PageKind, std::move(adInfo), std::move(hostUrl), std::move(contentUrl)) {}

    bool GrantReward = false;       ///< the plug-in's decision, once the page is closed
    Signal<bool> HiddenWithResult;  ///< before Hidden

protected:
    void OnHidden(bool grantReward) override {
        GrantReward = grantReward;
        HiddenWithResult.RaiseLogged(ListenerError, grantReward);
    }
};
using RewardedController = PageController<Rewarded>;

}  // namespace Veltrane::CrossPromo
