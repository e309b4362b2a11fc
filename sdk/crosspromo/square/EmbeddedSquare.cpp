/*
 * Runs the life of an embedded square. Show() stores its arguments and passes control to Play() on
 * the main thread; at the end of a video, OnEnd() moves on to the next campaign, leaves the player
 * looping or hides the square. Hide() is final: it sets isDestroyed, which the other steps test.
 * Listeners and the hide handler may hide the square or drop the last reference to it, so the code
 * tests isDestroyed again after events and holds `self` where needed.
 */
#include "sdk/crosspromo/square/EmbeddedSquare.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/core/BackKeyHold.h"
#include "sdk/core/Core.h"
#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/crosspromo/pages/CampaignAd.h"
#include "sdk/json/Exceptions.h"
#include "sdk/log/Log.h"
#include "sdk/util/ThreadUtility.h"

namespace Veltrane::CrossPromo {
namespace {

/// A video player that stops while a full-screen page or the testers' overlay covers the game. It uses real
/// time, so videos go on in the pause menu.
class SquarePlayer : public VideoPlayer {
public:
    void OnFrame() override {
        if (!UI::IsGameCovered()) VideoPlayer::OnFrame();
    }
};

}  // namespace

bool EmbeddedSquare::IsUsable(bool tellFailure) {
    if (!isDestroyed) return true;
    RefuseDisposedAd();
    if (tellFailure) ShowFailed.RaiseLogged(ListenerError);
    return false;
}

void EmbeddedSquare::Show() {
    Exceptions::Throw(NotSupportedError(
        "A square needs a place to be shown: cast the ad to EmbeddedSquare and call its Show with three "
        "arguments."));
}

void EmbeddedSquare::Show(std::shared_ptr<Picture> targetTexture, SceneObject* host,
                          HideHandler hideElementDisplayingAdHandler) {
    if (!IsUsable(true)) return;
    // The arguments are checked before any is stored, so a rejected call leaves the square
    // unchanged.
    if (!hideElementDisplayingAdHandler)
        return Exceptions::Throw(ArgumentNullError("hideElementDisplayingAdHandler"));
    if (!host || host->IsDestroyed()) return Exceptions::Throw(ArgumentNullError("host"));
    if (!targetTexture) return Exceptions::Throw(ArgumentNullError("targetTexture"));
    renderTexture = std::move(targetTexture);
    hideElementDisplayingAd = std::move(hideElementDisplayingAdHandler);
    hostObject = host;
    // The captured pointer keeps the square alive until Play() has run. The square may be hidden
    // or the host gone by then, so Play() checks both again.
    Utility::ThreadUtility::ExecuteOnMainThread([self = shared_from_this()] { self->Play(); });
}

void EmbeddedSquare::Play() {
    if (isDestroyed || !hostObject) return;
    // Created for the first video and reused for the following ones.
    if (!videoPlayer) videoPlayer = hostObject->Add<SquarePlayer>();
    videoPlayer->target = renderTexture;
    // With both options at their default of true this is false, so the video ends and OnEnd() can
    // move on. Only manual mode with looping enabled repeats it.
    videoPlayer->isLooping = !AutoDisplayNextCreation && LoopCreationInManualMode;
    // The handler holds a bare `this`, so Stop() has to disconnect it before the square goes away;
    // the destructor calls Stop() too.
    end = videoPlayer->Ended.Add([this] { OnEnd(); });
    // A file that doesn't play is discarded and the square hides; no other campaign is tried.
    if (!videoPlayer->Play(assetUrl)) {
        CrossPromoService::DiscardFile(assetUrl);
        ShowFailed.RaiseLogged(ListenerError);
        if (!isDestroyed) Hide();
        return;
    }
    Shown.RaiseLogged(ListenerError);
    Log::InfoFormat("[CP] Show embedded square with promoted app id {0}.",
                    currentlyDisplayedAdInfo->promotedAppId);
    // Tested after Shown, since a listener may have hidden the square.
    if (AutoExecuteImpression && !isDestroyed) ExecuteImpression();
}

void EmbeddedSquare::OnEnd() {
    // Hiding calls a handler that may release the owner's pointer, so this one keeps the square
    // alive until the end.
    auto self = shared_from_this();
    if (AutoDisplayNextCreation) return ShowNext();
    if (LoopCreationInManualMode) return;
    Log::Info("[CP] No ad is available for embedded square.");
    Hide();
}

void EmbeddedSquare::ShowNext() {
    Log::Info("[CP] Attempt to create the next ad in Embedded square.");
    if (!IsUsable(true)) return;
    auto service = Core::GetService<CrossPromoService>();
    // The new square only supplies its file and ad info. This square keeps its player, options and
    // listeners, and the placement stays the same.
    auto next =
        service ? service->GetAd<EmbeddedSquare>(currentlyDisplayedAdInfo->placementIdentifier) : nullptr;
    if (!next) {
        Log::Info("[CP] No ad is available for embedded square.");
        return Hide();
    }
    assetUrl = next->assetUrl;
    currentlyDisplayedAdInfo = next->currentlyDisplayedAdInfo;
    Play();
}

void EmbeddedSquare::ExecuteImpression() {
    if (auto service = Core::GetService<CrossPromoService>())
        service->ExecuteImpression(Unit, currentlyDisplayedAdInfo, true);
}

void EmbeddedSquare::Impress() {
    if (IsUsable(false) && !AutoExecuteImpression) ExecuteImpression();
}

void EmbeddedSquare::AddTrackingParam(const std::string& key, const std::string& value) {
    if (auto tracking = currentlyDisplayedAdInfo->TrackingEvents()) tracking->AddParameter(key, value);
}

// Clicks

void EmbeddedSquare::Click() {
    auto self = shared_from_this();
    try {
        if (!IsUsable(false) || isReportingClick) return;
        ReportClick().Detach();
        // With ShowNextVideo, the first click finds false and BehaveAfterClick() sets the flag.
        // The second click finds true, starts the change of video and sets the flag again, so
        // later clicks change the video as well.
        auto isNextDue = std::exchange(nextClickChangesVideo, false);
        Clicked.RaiseLogged(ListenerError);
        if (isNextDue && !isDestroyed)
            ShowNextAfter(CrossPromoConfigNode::Current()->embeddedSquareConfiguration.nextVideoDelay);
        // Checked again because ShowNextAfter() may switch at once and hide the square if there is
        // no next ad.
        if (!isDestroyed) BehaveAfterClick();
    } catch (const std::exception& error) {
        Log::ErrorFormat("[CP] Exception during click.\n{0}", error.what());
    }
}

/// Reports a click to CrossPromoService. Further clicks are ignored until the service has handled it.
Task<> EmbeddedSquare::ReportClick() {
    // Keeps the square alive while the coroutine waits for the service.
    auto self = shared_from_this();
    auto service = Core::GetService<CrossPromoService>();
    if (!service) co_return Log::Warning("[CP] Waiting for click task failed: there is no service.");
    isReportingClick = true;
    auto clicked = currentlyDisplayedAdInfo;  // another video may be playing when the answer arrives
    try {
        // If this throws, alreadyClicked keeps its value and the error is logged; execution still
        // reaches the reset below, so clicks are accepted again.
        clicked->alreadyClicked = co_await service->ExecuteClickAsync(Unit, clicked);
    } catch (const std::exception& error) {
        Log::WarningFormat("[CP] Waiting for click task failed: {0}.", error.what());
    }
    isReportingClick = false;
}

void EmbeddedSquare::BehaveAfterClick() {
    switch (CrossPromoConfigNode::Current()->embeddedSquareConfiguration.behaviourOnClick) {
        case EmbeddedSquareBehaviourOnClick::DoNothing:
            return;
        case EmbeddedSquareBehaviourOnClick::ShowNextVideo:
            nextClickChangesVideo = true;
            return;
        case EmbeddedSquareBehaviourOnClick::Hide:
            return Hide();
    }
    Exceptions::Throw(ArgumentOutOfRangeError("behaviourOnClick"));
}

void EmbeddedSquare::ShowNextAfter(float seconds) {
    if (seconds < 0) EngineLog::Warning("[CP] Delay has been set to be less than 0!");
    // A delay of 0 or less switches at once; 2.5 waits that many seconds first.
    if (seconds <= 0) return ShowNext();
    auto wait = Delay(seconds, hidden.Token());
    // The weak pointer lets the square be destroyed during the wait. Nothing happens if the square
    // is gone or the wait failed.
    wait.WhenDone([wait, self = weak_from_this()] {
        auto square = self.lock();
        if (square && !wait.HasFailed()) square->ShowNext();
    });
}

// Hiding

void EmbeddedSquare::Stop() {
    // Runs in Hide() and again in the destructor, so it must tolerate a player that is already
    // null. The end handler is disconnected before the player stops, so stopping can't start
    // another video.
    hidden.Cancel();
    end.Disconnect();
    if (videoPlayer) {
        videoPlayer->Stop();
        videoPlayer->Destroy();
    }
    videoPlayer = nullptr;
}

void EmbeddedSquare::Hide() {
    if (!IsUsable(false)) return;
    auto self = shared_from_this();
    // Set before any callback, so a nested Hide() or Destroy() returns early.
    isDestroyed = true;
    Stop();
    // Emptying the member first ensures a single call and releases what the handler captured.
    if (auto handler = std::exchange(hideElementDisplayingAd, nullptr)) handler(*this);
    hostObject = nullptr;
    renderTexture = nullptr;
    Hidden.RaiseLogged(ListenerError);
    Hidden.Clear();
    Log::Info("[CP] Hiding embedded square.");
}

void EmbeddedSquareController::Describe(TypeBuilder<EmbeddedSquareController>& type) {
    type.With(ServesAdUnit{AdUnit::EmbeddedSquare});
}

// Returns null if the controller is unavailable, the placement has no queue or no element is
// ready.
std::shared_ptr<IAd> EmbeddedSquareController::GetAdForPlacement(const std::string& placement) {
    auto queue = IsAvailable() ? FindQueue(placement) : nullptr;
    auto ad = queue ? queue->GetNextReadyQueueElement(false, true) : nullptr;
    if (!ad) return nullptr;
    Log::InfoFormat("[CP] Created embedded square ad with content at index {0} out of {1}.",
                    ad->ContentIndex + 1, ad->contents.size());
    return std::make_shared<EmbeddedSquare>(ad->localContentAssetUrl(),
                                            DisplayedAdInfo::FromAdData(ad, placement));
}

void RegisterEmbeddedSquare(TypeRegistry& types) {
    types.Add<EmbeddedSquareController, IAdUnitController>("Veltrane.CrossPromo.EmbeddedSquareController");
}

}  // namespace Veltrane::CrossPromo
