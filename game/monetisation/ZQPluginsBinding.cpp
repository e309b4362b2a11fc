/*
 * Connects the game to the advertising SDK. OnStart() subscribes to the SDK, the remote values and
 * our own advertisements, then starts the SDK or joins the running one. StartRAZIR() takes the
 * controllers and fetches the remote values; InitializationEventHandler() reads them and raises
 * InitializationEvent. The connections in `controllers` are renewed with the SDK's controllers and
 * dropped by ForgetSdk(), while those in `others` stay across a restart of the SDK. Banners, the
 * store page, notifications and consent are handled here too.
 */
#include "game/monetisation/ZQPluginsBinding.h"

#include <algorithm>

#include "game/base/MultiProjectTypeConfig.h"
#include "game/base/RemoteValue.h"
#include "game/monetisation/DisplayAppController.h"
#include "game/monetisation/StorePage.h"
#include "platform/device/Device.h"
#include "platform/scene/World.h"
#include "sdk/core/Core.h"
#include "sdk/services/IConsentService.h"
#include "sdk/services/IFirebaseMessagingService.h"
#include "sdk/ui/IUIService.h"
#include "sdk/util/Version.h"

namespace Game {

using Veltrane::Version;
using Veltrane::Advertisements::AdvertisementsServiceExtensions;
using Veltrane::Advertisements::IAdvertisementsService;

void DescribeType(TypeBuilder<IAdvertisements::BonusType>& type) {
    using enum IAdvertisements::BonusType;
    type.Row("none", none)
        .Row("mission_completed_reward", mission_completed_reward)
        .Row("video_button_reward", video_button_reward)
        .Row("upgrade_button_video_reward", upgrade_button_video_reward)
        .Row("ad_breark_video_reward", ad_breark_video_reward)
        .Row("video_atm_reward", video_atm_reward);
}

void ZQPluginsBinding::Describe(TypeBuilder<ZQPluginsBinding>& type) {
    using T = ZQPluginsBinding;
    type.Field<&T::disableAllAds>()
        .Field<&T::blockInputForInterstitial>()
        .Field<&T::END_AD_FREE_GAMES>()
        .Field<&T::END_AD_INTERVAL>()
        .Field<&T::END_AD_TIME_INTERVAL>()
        .Field<&T::END_AD_START_TIME_INTERVAL>()
        .Field<&T::END_AD_DEPENDENCY>()
        .Field<&T::END_AD_BLOCK_BANNER>()
        .Field<&T::RV_FREE_REWARD_INTERVAL>()
        .Field<&T::firstRVForFree>()
        .Method("TryShowInterstitialAd", &T::TryShowInterstitialAd)
        .Method("TryShowInterstitialByAdBreak", &T::TryShowInterstitialByAdBreak)
        .Method("ForceInterstitialOnNextShow", &T::ForceInterstitialOnNextShow)
        .Method("ShowInterstitialAd", &T::ShowInterstitialAd)
        .Method("ResetInterstitial", &T::ResetInterstitial)
        .Method("ShowVideo", &T::ShowVideo)
        .Method("ResetResultScreenVideoCounter", &T::ResetResultScreenVideoCounter)
        .Method("ShowBanner", &T::ShowBanner)
        .Method("HideBanner", &T::HideBanner)
        .Method("DisplayAppReviewPage", &T::DisplayAppReviewPage)
        .Method("RegisterPush", &T::RegisterPush)
        .Method("ShowRODO", &T::ShowRODO);
}

// Start: first the SDK, then its controllers, then the remote values, at last InitializationEvent

void ZQPluginsBinding::OnCreate() {
    // Changes only the default for these projects: ReadInterstitialValues() can still replace it
    // with a remote value.
    if (MultiProjectTypeConfig::ItsProjectType({Variant34, Variant37, Variant39}))
        END_AD_BLOCK_BANNER = false;
    if (blockInputForInterstitial) blockInputForInterstitial->SetActive(false);
}

void ZQPluginsBinding::OnStart() {
    using Houses = DisplayAppController;
    // Our own advertisements report to the same handlers as the partners' controller in
    // ListenToControllers(), so both kinds are treated alike from here on.
    others.push_back(Houses::InterstitialClickEvent.Add(this, &ZQPluginsBinding::InterstitialIsSeen));
    others.push_back(Houses::InterstitialDisplayEvent.Add(this, &ZQPluginsBinding::InterstitialIsSeen));
    others.push_back(Houses::InterstitialCloseEvent.Add(this, &ZQPluginsBinding::InternalInterstitialClose));
    others.push_back(
        RemoteValue::RemoteConfigLoadingSucceeded.Add(this, &ZQPluginsBinding::InitializationEventHandler));
    // A failed fetch leads to the same handler as a successful one, so InitializationEvent also
    // comes without a network, with stored or default values.
    others.push_back(
        RemoteValue::RemoteConfigLoadingFailed.Add(this, &ZQPluginsBinding::InitializationEventHandler));
    others.push_back(Core::WillDeinitialize.Add(this, &ZQPluginsBinding::ForgetSdk));
    others.push_back(Core::InitializationSucceeded.Add(this, &ZQPluginsBinding::StartRAZIR));

    // The listeners above must be connected before this, or a quick InitializationSucceeded would
    // be missed. If the SDK isn't running yet, that event calls StartRAZIR(). If it runs but this
    // class hasn't used it yet, StartRAZIR() is called directly.
    if (!Core::IsInitialized()) {
        Core::Initialize();
    } else if (IsInitialized) {  // by an earlier scene
        ListenToControllers();
        StartRoutine(FetchAtEndOfFrame());
    } else {
        StartRAZIR();
    }
}

void ZQPluginsBinding::StartRAZIR() {
    IsInitialized = true;
    ListenToControllers();
    FetchRemoteValues();
}

/// Before the SDK ends: releases its controllers, and ends a partner's advertisement that is still shown,
/// because no event will report its end any more.
void ZQPluginsBinding::ForgetSdk() {
    controllers.clear();
    _ic = nullptr;
    _rvc = nullptr;
    _bc = nullptr;
    IsInitialized = false;
    // By now the controllers are released and IsInitialized is false, so a listener that reacts by
    // calling ShowBanner() gets false and doesn't reach the old controller.
    EndInterstitial();
    // If `ownVideo` is connected, one of our own videos is running. It doesn't depend on the SDK
    // and is left to report its own end.
    if (IsVideoAwaited() && !ownVideo.IsConnected()) VideoEnded(VideoEnd::Failed);
}

void ZQPluginsBinding::ListenToControllers() {
    // This runs again when the SDK restarts. Dropping the old connections first keeps an event
    // from being handled twice.
    controllers.clear();
    auto ads = Core::GetService<IAdvertisementsService>();
    _ic = AdvertisementsServiceExtensions::GetInterstitialController(ads);
    _rvc = AdvertisementsServiceExtensions::GetRewardedController(ads);
    _bc = AdvertisementsServiceExtensions::GetBannerController(ads);
    if (_ic) {
        controllers.push_back(_ic->Clicked.Add(this, &ZQPluginsBinding::InterstitialIsSeen));
        controllers.push_back(_ic->Showing.Add(this, &ZQPluginsBinding::InterstitialIsSeen));
        controllers.push_back(_ic->ShowFailed.Add(this, &ZQPluginsBinding::InterstitialShowFail));
        // Finished also reports failures, so its result decides which of the two endings is used.
        controllers.push_back(_ic->Finished.Add(this, [this](auto& result) {
            result->WasSuccess ? InternalInterstitialClose() : InterstitialShowFail();
        }));
    }
    if (_rvc) {
        controllers.push_back(_rvc->Showing.Add(this, &ZQPluginsBinding::VideoDisplayed));
        // Stays connected when the scene ends: the reward may also come while the next scene is loading.
        _rvc->RewardedLate.Remove(&CreditLateVideo);
        // Removing the function first keeps it registered once. Otherwise each new scene would add
        // it again, and after three scenes one late reward could be credited three times.
        _rvc->RewardedLate.Add(&CreditLateVideo);
    }
    if (_bc) {
        // The flag is set when the banner really appears, since ShowBanner() may succeed without
        // one being ready.
        controllers.push_back(_bc->Showing.Add([] {
            isBannerSeen = true;
            BannerDisplayEvent.RaiseLogged(ListenerError);
        }));
    }
    if (!Core::UI) return;
    // Turns the sound on again if the end of an interstitial was never reported
    controllers.push_back(Core::UI->WindowWillShow().Add(this, [this](Veltrane::UI::IWindow& window) {
        if (window.Key() == "Gameplay Window") interstitialSilence.Release();
    }));
}

void ZQPluginsBinding::OnDestroy() {
    if (IsVideoAwaited()) LetGameGoOn();
    interstitialSilence.Release();
    // The banner belongs to the SDK's controller and not to the scene, so it would stay on the
    // screen. BannerHideEvent isn't raised here, unlike in HideBanner().
    if (_bc && _bc->IsShowing()) _bc->Hide();
}

// Remote values

Routine ZQPluginsBinding::FetchAtEndOfFrame() {
    // Lets the other components finish their start in this frame, so that they can subscribe
    // before the fetch leads to InitializationEvent.
    co_yield EndOfFrame();
    FetchRemoteValues();
}

void ZQPluginsBinding::FetchRemoteValues() {
    // A fetch that is already running ends in the same two events, so a second one isn't needed.
    if (!RemoteValue::IsFetching()) RemoteValue::InitializeAndFetch(false);
}

// The values are read before the event is raised, so that its listeners already see the new ones.
// This runs after each fetch, also in later scenes.
void ZQPluginsBinding::InitializationEventHandler() {
    ReadInterstitialValues();
    ReadVersionValues();
    InitializationEvent.RaiseLogged(ListenerError);
}

void ZQPluginsBinding::ReadInterstitialValues() {
    // The present value serves as the default: if the key is missing, an interval of 3 stays 3.
    auto read = [](const char* key, auto& value) { value = RemoteValue::GetParameter(key, value); };
    // Unlike the values below, this one falls back to 0 and not to the value set in the scene.
    END_AD_FREE_GAMES = RemoteValue::GetParameter("_GAME_END_AD_FREE_GAMES_NEXT_SESSIONS", 0);
    read("_GAME_END_AD_INTERVAL", END_AD_INTERVAL);
    read("_GAME_END_AD_TIME_INTERVAL", END_AD_TIME_INTERVAL);
    // Any text other than exactly "AND" makes the flag false.
    interstitialIntervalDependencyAND = RemoteValue::GetParameter("_GAME_INTERSTITIAL_INTERVAL_DEPENDENCY",
                                                                  "AND", END_AD_DEPENDENCY) == "AND";
    read("_GAME_INTERSTITIAL_BLOCK_BANNER", END_AD_BLOCK_BANNER);
    read("GAMEPLAY_BANNERS_ENABLED", *GAMEPLAY_BANNERS_ENABLED);
    read("BANNERS_ENABLED", *BANNERS_ENABLED);
    // Can only end the free period, never begin one: a false flag stays false even if the remote
    // number is above 0.
    if (itsFreeOfInterstitials) itsFreeOfInterstitials = END_AD_FREE_GAMES > 0;
    // Done once per run of the program, so a later scene or fetch doesn't start the initial
    // waiting time again.
    if (!std::exchange(*isInterstitialsInited, true)) {
        constexpr float Shortest = 0.5f;
        read("_GAME_END_AD_START_TIME_INTERVAL", END_AD_START_TIME_INTERVAL);
        // With a value of 30 at real time 12, the stored time becomes 42 and the counter 0. A
        // value below half a second, such as 0.2, leaves both as they are.
        if (END_AD_START_TIME_INTERVAL >= Shortest) {
            interstitialIntervalShowCounter = 0;
            interstitialIntervalShowTime = Clock::Current().RealTime() + END_AD_START_TIME_INTERVAL;
        }
    }
    read("_GAME_RV_FREE_REWARD_INTERVAL_KEY", RV_FREE_REWARD_INTERVAL);
}

// Brings a version into a form with at least two parts: "12" becomes "12.0" and "1,5" becomes
// "1.5", while "1.2.3" stays as it is.
std::string ZQPluginsBinding::PrepareStringForVersion(std::string text) {
    std::ranges::replace(text, ',', '.');
    return text.find('.') == text.npos ? text + ".0" : text;
}

/// Sets isInReview if this build is newer than the version in the store: then the store may still be
/// reviewing it. Also sets it if one of the versions can't be read. Saves the store's version, for starts
/// without a network.
void ZQPluginsBinding::ReadVersionValues() {
    if (versionWasReaded) return;
    const StoredText kept(VERSION_ON_STORE_KEY, "0.0");
    // Without a remote value, the version saved by an earlier start is used, or "0.0" if there is
    // none.
    auto onStore = RemoteValue::GetParameter(VERSION_ON_STORE_KEY, kept.Get());
    kept = onStore;
    auto installed = Version::Parse(PrepareStringForVersion(Device::Current().program.version));
    auto served = Version::Parse(PrepareStringForVersion(onStore));
    // An installed 1.5 counts as in review while the store has 1.4, but not once it has 1.5. With
    // the initial "0.0", a 1.5 counts as in review too.
    isInReview = !installed || !served || *installed > *served;
    if (!isInReview) EndReview();
}

// Banners

bool ZQPluginsBinding::ShowBanner() {
    // With END_AD_BLOCK_BANNER set, banners are held back until an interstitial has been shown.
    // During a review this wait doesn't apply.
    auto waits = END_AD_BLOCK_BANNER && !interstitialShownAtLeastOnce && !isInReview;
    if (!BANNERS_ENABLED || waits || disableAllAds || !IsInitialized) return false;
    // The result says that banners are allowed, not that one is visible: it is true even if no
    // banner is ready.
    if (_bc && _bc->IsReady()) _bc->Show();
    return true;
}

void ZQPluginsBinding::HideBanner() {
    if (!IsInitialized) return;
    if (_bc) _bc->Hide();
    isBannerSeen = false;
    // Raised even if no banner was visible, so listeners must cope with a hide that has no display
    // before it.
    BannerHideEvent.RaiseLogged(ListenerError);
}

// The game's store page, notifications, and consent to the use of data

std::string ZQPluginsBinding::GetAppId() { return Device::Current().program.packageId; }

void ZQPluginsBinding::DisplayAppReviewPage() {
    // If the remote address is empty, OpenStorePage() uses its default store.
    OpenStorePage(GetAppId(), RemoteValue::GetParameter("PM_REVIEW_URL"));
}

void ZQPluginsBinding::RegisterPush() {
    // Without the messaging service, the call does nothing and reports nothing to the caller.
    if (auto messages = Core::GetService<Veltrane::Firebase::IFirebaseMessagingService>())
        messages->ManualRegisterNotification();
}

void ZQPluginsBinding::ShowRODO() {
    if (auto consent = Core::GetService<Veltrane::Privacy::IConsentService>())
        consent->OpenConsentManagementAsync().Detach();
}

void RegisterZQPluginsBinding(TypeRegistry& types) {
    AddComponent<ZQPluginsBinding>(types, "Game.ZQPluginsBinding");
}

}  // namespace Game
