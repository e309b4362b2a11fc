#pragma once

#include "sdk/crosspromo/pages/FullscreenPage.h"

namespace Veltrane::CrossPromo {

/// A full-screen advertisement that earns the player a reward. The plug-in decides whether he has seen enough
/// of it.
class Rewarded : public FullscreenPage {
public:
    static constexpr AdUnit Unit = AdUnit::Rewarded;
    static const Kind PageKind;

    Rewarded(CrossPromo::DisplayedAdInfo adInfo, std::string hostUrl, std::string contentUrl)
        : FullscreenPage(PageKind, std::move(adInfo), std::move(hostUrl), std::move(contentUrl)) {}

    bool GrantReward = false;       ///< true if the player gets the reward; set when the page is closed
    Signal<bool> HiddenWithResult;  ///< raised before Hidden, with GrantReward

protected:
    void OnHidden(bool grantReward) override {
        GrantReward = grantReward;
        HiddenWithResult.RaiseLogged(ListenerError, grantReward);
    }
};
using RewardedController = PageController<Rewarded>;

}  // namespace Veltrane::CrossPromo
