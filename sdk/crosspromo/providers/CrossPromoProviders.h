/*
 * Binds the provider base to four ad units. Each class passes its unit to the base constructor and
 * supplies the matching result object through CreateResult(). Interstitials and "more games" pages
 * need nothing else, while rewarded ads extend the handling of hiding and banners add their own
 * showing, hiding and destroying.
 */
#pragma once

#include "sdk/ads/AdResult.h"
#include "sdk/crosspromo/pages/MoreGames.h"
#include "sdk/crosspromo/providers/CrossPromoProvider.h"
#include "sdk/crosspromo/providers/MoreGamesUnit.h"

namespace Veltrane::Advertisements::CrossPromoProvider {

class CrossPromoInterstitialProvider : public CrossPromoProviderBase<IInterstitialAdResult> {
public:
    CrossPromoInterstitialProvider() : CrossPromoProviderBase(AdUnit::Interstitial) {}

protected:
    std::shared_ptr<IInterstitialAdResult> CreateResult(const std::string& placement) override {
        return std::make_shared<InterstitialAdResult>(placement);
    }
};

class CrossPromoRewardedProvider : public CrossPromoProviderBase<IRewardedAdResult> {
public:
    CrossPromoRewardedProvider() : CrossPromoProviderBase(AdUnit::Rewarded) {}

protected:
    std::shared_ptr<IRewardedAdResult> CreateResult(const std::string& placement) override {
        return std::make_shared<RewardedAdResult>(placement);
    }
    // Copies the reward from the page into the result, then continues with the base handler.
    void OnHiddenHandler() override;
};

class CrossPromoBannerProvider : public CrossPromoProviderBase<IBannerAdResult>,
                                 public IHideableAdProvider,
                                 public IDestroyableAdProvider {
public:
    CrossPromoBannerProvider() : CrossPromoProviderBase(AdUnit::Banner) {}
    void Show(const std::string& placement) override;
    void Hide() override;  ///< a banner that is still loading is hidden once it appears
    void Destroy() override;

protected:
    std::shared_ptr<IBannerAdResult> CreateResult(const std::string& placement) override {
        return std::make_shared<BannerAdResult>(placement);
    }
    void OnAdShownHandler() override;

private:
    // Show(), Hide() and then the appearance of the banner take hideRequested from false to true
    // and back to false. isOnScreen becomes true in the shown handler and false again in the
    // Hide() that follows at once.
    bool isOnScreen = false, hideRequested = false;
};

class CrossPromoMoreGamesProvider : public CrossPromoProviderBase<IMoreGamesAdResult> {
public:
    CrossPromoMoreGamesProvider() : CrossPromoProviderBase(AdUnit::MoreGames) {}

protected:
    std::shared_ptr<IMoreGamesAdResult> CreateResult(const std::string& placement) override {
        return std::make_shared<MoreGamesResult>(placement);
    }
};

}  // namespace Veltrane::Advertisements::CrossPromoProvider
