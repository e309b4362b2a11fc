#pragma once

#include "sdk/ads/AdUnitController.h"

namespace Veltrane::Advertisements {

/// Tell all controllers before an advertisement covers the screen, and when it is gone.
class InterstitialController : public AdUnitController<IInterstitialAdResult>,
                               public IInterstitialController {
public:
    InterstitialController();

protected:
    Result GetDefaultResult() override { return std::make_shared<InterstitialAdResult>(currentPlacement); }
};

namespace Rewarded {

class RewardedController : public AdUnitController<IRewardedAdResult>, public IRewardedController {
public:
    RewardedController();

protected:
    Result GetDefaultResult() override { return std::make_shared<RewardedAdResult>(currentPlacement); }
};

}  // namespace Rewarded

}  // namespace Veltrane::Advertisements
