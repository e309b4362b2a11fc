/*
 * Turns requests to show or hide the banner into calls to the mediation library, and the library's
 * events into states. Loading takes time, so flags remember the latest request until OnLoaded()
 * carries it out. ShowInternal() and Hide() clear each other's flag, so showAfterLoad and
 * hideRequested are not both set.
 */
#include "sdk/ads/mediation/MediationBannerProvider.h"

#include "platform/core/TypeRegistry.h"

namespace Veltrane::Advertisements::Mediation {

void MediationBannerProvider::PrepareInternal(const std::string& placement) {
    loadFailed = false;
    Kit().LoadBanner(placement);
    Kit().HideBanner();
}

void MediationBannerProvider::ShowInternal(const std::string& placement) {
    hideRequested = false;
    if (bannerLoaded) {
        LogMediation(" Showing banner with bannerLoaded=true");
        CurrentResult()->WasSuccess = true;
        SetState(AdState::Showing);
        return Kit().DisplayBanner();
    }
    // The load for an earlier request is still running, and OnLoaded() will show its banner. After
    // a failure, a new load is started instead.
    if (showAfterLoad && !loadFailed) {
        return LogMediation(" Banner showing queued already, aborting show (waiting for banner to load)");
    }
    LogMediation(" Banner showing queued (preparing first)");
    showAfterLoad = true;
    PrepareInternal(placement);
}

void MediationBannerProvider::Hide() {
    LogMediation(" Hiding banner");
    Kit().HideBanner();
    SetState(AdState::Hidden);
    hideRequested = true;
    showAfterLoad = false;
}

void MediationBannerProvider::Destroy() {
    // Clearing the flag makes the next Show() load a new banner. If none was loaded, the library
    // isn't called.
    if (std::exchange(bannerLoaded, false)) Kit().DestroyBanner();
    showAfterLoad = false;
    LogMediation(" Destroying banner");
    SetState(AdState::Hidden);
}

void MediationBannerProvider::BindEvents() {
    using Ad = MediationKit::Ad;
    auto& kit = Kit().banner;
    On(kit.Loaded, "BannerAdLoadedEvent", [this](const Ad& ad) { OnLoaded(ad); });
    On(kit.LoadFailed, "BannerAdLoadFailedEvent", [this](const MediationKit::Error&) {
        loadFailed = true;
        SetState(AdState::ShowFailed);
    });
    On(kit.Clicked, "BannerAdClickedEvent", [this](const Ad&) { SetState(AdState::Clicked); });
    auto onlyLog = [](const Ad&) {};
    On(kit.ScreenPresented, "BannerAdScreenPresentedEvent", onlyLog);
    On(kit.ScreenDismissed, "BannerAdScreenDismissedEvent", onlyLog);
    On(kit.LeftApplication, "BannerAdLeftApplicationEvent", onlyLog);
}

void MediationBannerProvider::OnLoaded(const MediationKit::Ad& ad) {
    bannerLoaded = true;
    SetExpectedRevenue(ad);
    // Reads the field, because CurrentResult() would create a result if there is none yet.
    if (currentResult) currentResult->WasSuccess = true;
    SetState(AdState::Ready);
    if (hideRequested) {
        Hide();
        // Must follow Hide(), which sets the flag again.
        hideRequested = false;
    } else if (std::exchange(showAfterLoad, false)) {
        // bannerLoaded is already true here, so this call displays the banner and can't queue
        // another load.
        ShowInternal(currentPlacement);
    }
}

void RegisterMediationBannerProvider(TypeRegistry& types) {
    types.Add<MediationBannerProvider, IAdUnitProvider<IBannerAdResult>>(
        "Veltrane.Advertisements.Mediation.MediationBannerProvider");
}

}  // namespace Veltrane::Advertisements::Mediation
