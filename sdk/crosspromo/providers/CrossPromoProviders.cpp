/*
 * Adds what rewarded ads and banners need beyond the shared provider base, and registers the four
 * providers by full name. A rewarded page passes its reward to the result when it hides. For
 * banners, two flags settle the order of Hide() and the appearance: Show() clears both, and a
 * Hide() that comes too early is remembered until OnAdShownHandler() carries it out.
 */
#include "sdk/crosspromo/providers/CrossPromoProviders.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/crosspromo/pages/Rewarded.h"

namespace Veltrane::Advertisements::CrossPromoProvider {

void CrossPromoRewardedProvider::OnHiddenHandler() {
    // Runs before the base handler, so that the reward is already in the result there.
    if (auto rewarded = std::dynamic_pointer_cast<CrossPromo::Rewarded>(currentAd))
        CurrentResult()->WasRewarded = rewarded->GrantReward;
    CrossPromoProviderBase::OnHiddenHandler();
}

void CrossPromoBannerProvider::Show(const std::string& placement) {
    // Reset before ShowAd(), because a banner that appears during that call sets isOnScreen, which
    // a later reset would lose.
    hideRequested = isOnScreen = false;
    if (!ShowAd(placement)) return;
    CurrentResult()->WasSuccess = true;
    SetState(AdState::Showing);
}

void CrossPromoBannerProvider::OnAdShownHandler() {
    isOnScreen = true;
    CrossPromoProviderBase::OnAdShownHandler();
    // isOnScreen is already true here, so Hide() acts at once instead of recording the request
    // again.
    if (std::exchange(hideRequested, false)) Hide();
}

void CrossPromoBannerProvider::Hide() {
    Log::InfoFormat("[{0}] Hiding banner (current ad exists? {1})", ClassNameOf(*this), currentAd != nullptr);
    if (!isOnScreen) {
        hideRequested = true;
    } else if (auto ad = currentAd) {
        isOnScreen = false;
        ad->Hide();
    }
}

void CrossPromoBannerProvider::Destroy() {
    Log::InfoFormat("[{0}] Destroying banner (current ad exists? {1})", ClassNameOf(*this),
                    currentAd != nullptr);
    isOnScreen = false;
    if (auto ad = currentAd) ad->Destroy();
}

void RegisterCrossPromoProviders(TypeRegistry& types) {
    const std::string folder = "Veltrane.Advertisements.CrossPromoProvider.";
    types.Add<CrossPromoInterstitialProvider, IAdUnitProvider<IInterstitialAdResult>, ICrossPromoProvider>(
        folder + "CrossPromoInterstitialProvider");
    types.Add<CrossPromoRewardedProvider, IAdUnitProvider<IRewardedAdResult>, ICrossPromoProvider>(
        folder + "CrossPromoRewardedProvider");
    types.Add<CrossPromoBannerProvider, IAdUnitProvider<IBannerAdResult>, ICrossPromoProvider>(
        folder + "CrossPromoBannerProvider");
    types.Add<CrossPromoMoreGamesProvider, IAdUnitProvider<IMoreGamesAdResult>, ICrossPromoProvider>(
        folder + "CrossPromoMoreGamesProvider");
}

}  // namespace Veltrane::Advertisements::CrossPromoProvider
