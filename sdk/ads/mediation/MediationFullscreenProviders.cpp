/*
 * Connects the mediation library's interstitials and rewarded videos to the states and results of
 * the SDK. Requests go through PrepareInternal() and ShowInternal() to the library, whose events
 * then fill in the result and set the state. Handlers write to the result before they set the
 * state, so that listeners of the state find it up to date. The rewarded provider also remembers
 * the result of the last opened video, because a reward can arrive after the video has closed.
 */
#include "sdk/ads/mediation/MediationFullscreenProviders.h"

#include "platform/core/TypeRegistry.h"

namespace Veltrane::Advertisements::Mediation {
namespace {

/// Stores the library's data on the advertisement in the result.
template <class Shown, class Result>
void SetAdInfo(const std::shared_ptr<Result>& result, const MediationKit::Ad& ad) {
    // A result of another type is left as it is.
    if (auto shown = std::dynamic_pointer_cast<Shown>(result)) shown->adInfo = ad;
}

}  // namespace

void MediationInterstitialProvider::PrepareInternal(const std::string&) {
    Kit().LoadInterstitial();
    // The library may already hold an advertisement, for example after a restart of the SDK, which
    // doesn't stop the library. Without this line, the state would stay Preparing until the next
    // Ready event.
    if (IsReady()) SetState(AdState::Ready);
}

void MediationInterstitialProvider::ShowInternal(const std::string& placement) {
    if (!IsReady()) LogMediation(" is not ready while show is called");  // the library reports the failure
    // Set before the library is called, so that it can't overwrite a state set by an event that is
    // raised during the call.
    SetState(AdState::WillShow);
    Kit().ShowInterstitial(placement);
}

void MediationInterstitialProvider::BindEvents() {
    using Ad = MediationKit::Ad;
    using Error = MediationKit::Error;
    // Looks up the result at each event and doesn't capture it, because Show() replaces it.
    auto keep = [this](const Ad& ad) { SetAdInfo<MediationInterstitialAdResult>(CurrentResult(), ad); };
    auto& kit = Kit().interstitial;
    On(kit.Ready, "OnInterstitialAdReadyEvent", [this](const Ad& ad) {
        // Comes before the change to Ready, so that listeners already get the new value from
        // ExpectedRevenue().
        SetExpectedRevenue(ad);
        SetDynamicSegment(ad, true);
        SetState(AdState::Ready);
    });
    On(kit.LoadFailed, "OnInterstitialAdLoadFailedEvent",
       [this](const Error&) { SetState(AdState::PrepareFailed); });
    On(kit.ShowSucceeded, "OnInterstitialAdShowSucceededEvent", [this, keep](const Ad& ad) {
        CurrentResult()->WasSuccess = true;
        keep(ad);
        // If Opened came first, the state is already Showing. Setting it again would raise
        // StateChanged once more.
        if (State() != AdState::Showing) SetState(AdState::Showing);
    });
    On(kit.ShowFailed, "OnInterstitialAdShowFailedEvent", [this, keep](const Error& error, const Ad& ad) {
        CurrentResult()->WasSuccess = false;
        CurrentResult()->ErrorDescription = error.description;
        keep(ad);
        SetState(AdState::ShowFailed);
    });
    On(kit.Clicked, "OnInterstitialAdClickedEvent", [this](const Ad&) {
        CurrentResult()->WasClicked = true;
        SetState(AdState::Clicked);
    });
    On(kit.Opened, "OnInterstitialAdOpenedEvent", [this, keep](const Ad& ad) {
        keep(ad);
        CurrentResult()->WasSuccess = true;
        SetState(AdState::Showing);
    });
    On(kit.Closed, "OnInterstitialAdClosedEvent", [this, keep](const Ad& ad) {
        keep(ad);
        SetState(AdState::Finished);
        if (IsReady()) SetState(AdState::Ready);  // the library has already loaded the next advertisement
    });
}

void MediationRewardedProvider::PrepareInternal(const std::string& placement) {
    currentPlacement = placement;
    if (IsReady()) {
        SetState(AdState::Ready);
    } else if (!configNode->automaticRewardedLoading) {
        // Needed only if the library was told to leave the loading of videos to the program.
        // Otherwise it loads them by itself, and TakeReady() sets the state when one has arrived.
        Kit().LoadRewarded();
    }
}

void MediationRewardedProvider::ShowInternal(const std::string& placement) {
    if (!IsReady()) LogMediation(" is not ready while show is called");
    SetState(AdState::WillShow);
    Kit().ShowRewarded(placement);
}

void MediationRewardedProvider::BindEvents() {
    using Ad = MediationKit::Ad;
    using Error = MediationKit::Error;
    using Reward = MediationKit::Reward;
    auto keep = [this](const Ad& ad) { SetAdInfo<MediationRewardedAdResult>(CurrentResult(), ad); };
    auto& kit = Kit().rewarded;
    On(kit.Opened, "OnRewardedVideoAdOpenedEvent", [this, keep](const Ad& ad) {
        // Must come first, because the next lines write to the current result, which may still
        // belong to the video before.
        BeginResult();
        CurrentResult()->WasSuccess = true;
        keep(ad);
        SetState(AdState::Showing);
    });
    On(kit.Closed, "OnRewardedVideoAdClosedEvent", [this, keep](const Ad& ad) {
        keep(ad);
        // Set before the state, because a listener of Finished may already ask for the next video,
        // and its opening clears the flag.
        hasClosed = true;
        SetState(AdState::Finished);
    });
    On(kit.Ready, "OnRewardedReadyEvent", [this](const Ad& ad) { TakeReady(ad); });
    On(kit.Available, "OnRewardedVideoAvailabilityChangedEvent", [this](const Ad& ad) { TakeReady(ad); });
    On(kit.Rewarded, "OnRewardedVideoAdRewardedEvent", [this](const Reward&, const Ad& ad) {
        // Show() may have replaced the current result by now. If video A has closed and B was
        // requested since, a late reward for A still goes to A's result. The current result is
        // used only if no video has opened yet.
        auto earned = shown ? shown : CurrentResult();
        earned->WasRewarded = true;
        SetAdInfo<MediationRewardedAdResult>(earned, ad);
        // The reward came after the video had closed. Raise StateChanged again, so that the controller
        // notices it.
        if (hasClosed) SetState(State());
    });
    On(kit.ShowFailed, "OnRewardedVideoAdShowFailedEvent", [this, keep](const Error& error, const Ad& ad) {
        CurrentResult()->WasSuccess = false;
        CurrentResult()->ErrorDescription =
            Format("{0} description : {1} adInfo = {2}", error.code, error.description, ad.ToString());
        keep(ad);
        SetState(AdState::ShowFailed);
    });
    On(kit.Clicked, "OnRewardedVideoAdClickedEvent", [this](const Reward&, const Ad&) {
        CurrentResult()->WasClicked = true;
        SetState(AdState::Clicked);
    });
}

/// Called when a video has opened. Creates a new result if the current one belongs to an earlier video: the
/// library may show more videos than requested. If it reports the same video twice, the result is kept.
void MediationRewardedProvider::BeginResult() {
    // The exchange stands on the left so that the flag is cleared each time. A video also counts
    // as another one if the last has given its reward but its closing wasn't reported.
    auto isAnother = std::exchange(hasClosed, false) || (shown && shown->WasRewarded);
    // If Show() has already created a result for this video, the current result differs from
    // `shown` and is kept. Example: A was shown and has closed. If the library opens a video on
    // its own, A is still current and a new result is created. If Show() was called in between,
    // its new result B is used.
    if (isAnother && CurrentResult() == shown) currentResult = CreateResult(currentPlacement);
    shown = CurrentResult();
}

/// Called when a video has been loaded. The state doesn't change while another video is on screen.
void MediationRewardedProvider::TakeReady(const MediationKit::Ad& ad) {
    SetExpectedRevenue(ad);
    SetDynamicSegment(ad, false);
    // Ready and Available both lead here, and the second finds the state already changed. If the
    // next video arrives while one is on screen, the state later stays Finished. Show() still
    // works then: Prepare() sees that a video is ready and returns, and ShowInternal() is called.
    if (State() == AdState::Preparing || State() == AdState::Finished) SetState(AdState::Ready);
}

void RegisterMediationFullscreenProviders(TypeRegistry& types) {
    types.Add<MediationInterstitialAdResult, InterstitialAdResult>(
        "Veltrane.Advertisements.Mediation.MediationInterstitialAdResult");
    types.Add<MediationRewardedAdResult, RewardedAdResult>(
        "Veltrane.Advertisements.Mediation.MediationRewardedAdResult");
    types.Add<MediationInterstitialProvider, IAdUnitProvider<IInterstitialAdResult>>(
        "Veltrane.Advertisements.Mediation.MediationInterstitialProvider");
    types.Add<MediationRewardedProvider, IAdUnitProvider<IRewardedAdResult>>(
        "Veltrane.Advertisements.Mediation.MediationRewardedProvider");
}

}  // namespace Veltrane::Advertisements::Mediation
