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

/// Also remembers what was shown, whoever asked for it: the partner may tell of its reward too late for an
/// answer.
class RewardedController : public AdUnitController<IRewardedAdResult>, public IRewardedController {
public:
    RewardedController();

protected:
    Result GetDefaultResult() override { return std::make_shared<RewardedAdResult>(currentPlacement); }
    void Hear(IAdUnitProvider<IRewardedAdResult>& provider, AdState state) override;

private:
    struct Seen {
        Result result;
        bool isPaid = false;
    };
    Seen& Remember(const Result& result);
    void PayLate();

    std::vector<Seen> seen;  ///< the last ones
};

}  // namespace Rewarded

}  // namespace Veltrane::Advertisements
