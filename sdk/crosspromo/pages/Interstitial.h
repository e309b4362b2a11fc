/*
 * Binds the shared full-screen page code to one ad unit: PageController registers itself for Unit,
 * and PageKind goes to both the page and its controller.
 */
#pragma once

#include "sdk/crosspromo/pages/FullscreenPage.h"

namespace Veltrane::CrossPromo {

/// A full-screen advertisement without a reward.
class Interstitial : public FullscreenPage {
public:
    static constexpr AdUnit Unit = AdUnit::Interstitial;
    static const Kind PageKind;

    Interstitial(CrossPromo::DisplayedAdInfo adInfo, std::string hostUrl, std::string contentUrl)
        : FullscreenPage(PageKind, std::move(adInfo), std::move(hostUrl), std::move(contentUrl)) {}
};
using InterstitialController = PageController<Interstitial>;

}  // namespace Veltrane::CrossPromo
