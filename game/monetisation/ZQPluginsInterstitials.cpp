#include "game/base/FindWindow.h"
#include "game/base/RemoteValue.h"
#include "game/base/Show.h"
#include "game/monetisation/DisplayAppController.h"
#include "game/monetisation/ZQPluginsBinding.h"
#include "game/shell/windows/MessageWindows.h"
#include "platform/device/Device.h"
#include "sdk/host/BehaviourHost.h"

// Interstitials (full-screen advertisements), step by step:
//
//     TryShowInterstitialAd()       counts the requests; the first ones of a session show nothing
//     CanShowInterstitial()         checks the requests and the time since the last interstitial
//     ShowInterstitialAd()          shows one of a partner, or one of our own if no partner has any
//     InterstitialIsSeen()          is called when it appears on the screen
//     InternalInterstitialClose()   is called when it is closed; the interval to the next one begins

namespace Game {

/// Calls TryShowInterstitialAd() after `delay` seconds. It uses the ZQPluginsBinding of the scene that is
/// loaded at that time, which may be another one.
void ZQPluginsBinding::TryShowInterstitialByAdBreak(float delay) {
    if (isInReview || !Core::BehaviourHost) return;
    Core::BehaviourHost->InvokeAfterRealtime(
        [] {
            if (auto binding = Instance()) binding->TryShowInterstitialAd();
        },
        delay);
}

bool ZQPluginsBinding::TryShowInterstitialAd() {
    if (disableAllAds || isInReview) return false;
    ++*interstitialIntervalShowCounter;
    if (itsFreeOfInterstitials) {
        if (interstitialIntervalShowCounter <= END_AD_FREE_GAMES) return false;
        itsFreeOfInterstitials = false;
        ForceInterstitialOnNextShow(false);
    }
    return CanShowInterstitial() && ShowInterstitialAd(true);
}

bool ZQPluginsBinding::IsInterstitialDue() const {
    if (disableAllAds || isInReview) return false;
    auto requests = interstitialIntervalShowCounter + 1;
    if (itsFreeOfInterstitials && requests <= END_AD_FREE_GAMES) return false;
    return AllowsInterstitial(itsFreeOfInterstitials || requests >= END_AD_INTERVAL);
}

bool ZQPluginsBinding::CanShowInterstitial() const {
    return AllowsInterstitial(interstitialIntervalShowCounter >= END_AD_INTERVAL);
}

bool ZQPluginsBinding::AllowsInterstitial(bool hasWaitedForGames) const {
    auto isTime = Clock::Current().RealTime() >= interstitialIntervalShowTime;
    return interstitialIntervalDependencyAND ? hasWaitedForGames && isTime : hasWaitedForGames || isTime;
}

void ZQPluginsBinding::ForceInterstitialOnNextShow(bool resetAlsoTime) {
    interstitialIntervalShowCounter = END_AD_INTERVAL + 1;
    if (resetAlsoTime) interstitialIntervalShowTime = 0;
}

/// Refuses while a rewarded video is awaited, and while a page or the testers' overlay covers the game.
bool ZQPluginsBinding::ShowInterstitialAd(bool showWaitingScreen) {
    if (!IsInitialized || isInReview || IsVideoAwaited() || Veltrane::UI::IsGameCovered()) return false;
    auto isReady = IsInterstitialReady();  // may also end an earlier interstitial whose end wasn't reported
    if (wasShowedInterstitial) return false;
    if (isReady) {
        BeforeInterstitial(showWaitingScreen);
        _ic->Show(INTERSTITIAL_PLACEMENT);
        return true;
    }
    if (!DisplayAppController::TryShowInterstitial()) return false;
    BeforeInterstitial(false);  // our own advertisement needs no waiting screen
    return true;
}

bool ZQPluginsBinding::IsInterstitialReady() {
    if (!IsInitialized || !_ic) return false;
    // Prepare() also ends an earlier interstitial, perhaps of another scene, whose end wasn't reported. If
    // there is none and the next one is ready, Prepare() could delay it by ten seconds: Show() waits until
    // the preparation has ended.
    using enum Veltrane::Advertisements::AdState;
    auto state = _ic->State();
    auto isUnfinished = state == WillShow || state == Showing || state == Clicked;
    if (isUnfinished || !_ic->IsReady()) _ic->Prepare(INTERSTITIAL_PLACEMENT);
    return _ic->IsReady() && !_ic->IsShowing();
}

void ZQPluginsBinding::BeforeInterstitial(bool showWaitingScreen) {
    HideInterstitialWaitingScreen();
    if (showWaitingScreen) ShowInterstitialWaitingScreen();
    wasShowedInterstitial = true;
    ResetInterstitial(true, true);
    interstitialSilence.Take();
}

void ZQPluginsBinding::ResetInterstitial(bool counter, bool time) {
    AdBreaks::ResetInterval();
    if (counter) interstitialIntervalShowCounter = 0;
    if (time) interstitialIntervalShowTime = Clock::Current().RealTime() + END_AD_TIME_INTERVAL;
}

void ZQPluginsBinding::InterstitialIsSeen() {
    if (!wasShowedInterstitial) return;
    interstitialSilence.Take();
    HideInterstitialWaitingScreen();
    ResetInterstitial(true, true);
    isInterstitialSeen = true;
}

/// Gives the game its sound and screen back, whether the interstitial was closed or has failed. Returns
/// false if there was no interstitial.
bool ZQPluginsBinding::EndInterstitial() {
    if (!std::exchange(wasShowedInterstitial, false)) return false;
    if (std::exchange(isInterstitialSeen, false)) interstitialShownAtLeastOnce = true;
    interstitialSilence.Release();
    HideInterstitialWaitingScreen();
    return true;
}

void ZQPluginsBinding::InterstitialShowFail() { EndInterstitial(); }

void ZQPluginsBinding::InternalInterstitialClose() {
    if (!EndInterstitial()) return;
    ResetInterstitial(true, true);
    interstitialShownAtLeastOnce = true;
}

void ZQPluginsBinding::ShowInterstitialWaitingScreen() {
    auto isOnline = Device::Current().facts.reachability != Reachability::None;
    if (isInterstitialWaitingScreen || !isOnline ||
        !RemoteValue::GetParameter("_GAME_INTERSTITIAL_WAITING_SCREEN", false))
        return;
    isInterstitialWaitingScreen = true;
    waitingScreen = StartRoutine(InterstitialWaitingScreen(*this));
}

void ZQPluginsBinding::HideInterstitialWaitingScreen() {
    if (!std::exchange(isInterstitialWaitingScreen, false)) return;
    StopRoutine(waitingScreen);
    SetActive(blockInputForInterstitial, false);
    if (auto waiting = FindWindow<WaitingWindow>()) waiting->Hide();
}

Routine ZQPluginsBinding::InterstitialWaitingScreen(ZQPluginsBinding& self) {
    constexpr float Longest = 5;
    SetActive(self.blockInputForInterstitial, true);
    if (auto waiting = FindWindow<WaitingWindow>()) waiting->Show();
    co_yield Seconds(Longest);
    self.HideInterstitialWaitingScreen();
}

}  // namespace Game
