#pragma once

#include "sdk/ads/AdUnitController.h"

namespace Veltrane::Advertisements {

/// Shows interstitials: full-screen advertisements without a reward. Like RewardedController, it tells all
/// controllers when an advertisement covers the screen and when it has closed.
class InterstitialController : public AdUnitController<IInterstitialAdResult>,
                               public IInterstitialController {
public:
    InterstitialController();

protected:
    Result GetDefaultResult() override { return std::make_shared<InterstitialAdResult>(currentPlacement); }
};

namespace Rewarded {

/// Shows videos for which the player earns a reward. It remembers the last results, because a provider may
/// report a reward after Finished. The controller then raises RewardedLate.
class RewardedController : public AdUnitController<IRewardedAdResult>, public IRewardedController {
public:
    RewardedController();

protected:
    Result GetDefaultResult() override { return std::make_shared<RewardedAdResult>(currentPlacement); }
    void OnStateReported(IAdUnitProvider<IRewardedAdResult>& provider, AdState state) override;

private:
    struct Seen {
        Result result;
        bool isPaid = false;
    };
    Seen& Remember(const Result& result);
    void PayLate();

    std::vector<Seen> seen;  ///< the last 10 results, oldest first
};

}  // namespace Rewarded

}  // namespace Veltrane::Advertisements
