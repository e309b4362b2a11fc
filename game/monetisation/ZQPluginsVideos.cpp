#include "game/base/FindWindow.h"
#include "game/base/LocalizeKeys.h"
#include "game/base/PlaySound.h"
#include "game/base/RemoteValue.h"
#include "game/monetisation/DisplayAppController.h"
#include "game/monetisation/DisplayAppPanel.h"
#include "game/monetisation/EventSystemController.h"
#include "game/monetisation/ZQPluginsBinding.h"
#include "game/money/Balances.h"
#include "game/shell/windows/MessageWindows.h"
#include "platform/device/Device.h"
#include "platform/device/Screen.h"

// Rewarded videos. Each request ends with OnVideoWatchedAction or OnVideoRefusedAction. Until then, the game
// is paused and silent, and further requests are ignored, except with a ticket. ShowVideo() tries these ways,
// one after the other:
//
//     a ticket of the player     rewarded at once, without a video
//     a video of a partner       has some seconds to get ready; refused if the player closes it early
//     a video of our own         rewarded when the player closes it
//     nothing available          refused
//
// If a partner reports a watched video only after its request was refused, or after the scene has changed,
// the player gets a ticket.
//
// The player also gets a ticket as soon as he has earned the reward of the video that is shown. When the
// video closes, the reward replaces this ticket. So nothing is lost if the phone ends the program during the
// video.

namespace Game {
namespace {

void TellOfNoVideo(bool wasClosedEarly) {
    using Keys = LocalizeKeys;
    auto window = FindWindow<QuestionWindow>();
    // Keep another message: the player may not have read it yet.
    if (!window || window->IsShowing() || window->IsVisible()) return;
    if (wasClosedEarly) {
        window->Apologize(Keys::WatchWholeVideo_Key, Keys::WatchWholeVideo_Default);
    } else {
        window->Apologize(Keys::NoVideo_Key, Keys::NoVideo_Default);
    }
}

/// Name of the placement: it tells the advertisements service what the video is for.
std::string PlacementOf(ZQPluginsBinding::BonusType bonus) {
    for (auto& row : TypeOf<ZQPluginsBinding::BonusType>().Rows()) {
        if (row.value == static_cast<int64_t>(bonus)) return row.name;
    }
    return "none";
}

/// Saves the ticket at once: the program may be killed at any moment.
void GiveTicket() {
    Balances::TicketsAmount += 1;
    Storage::Current().Save();
}

void LetTouchesThrough(bool letThrough) {
    if (auto events = EventSystemController::Instance()) events->SetEventSystem(letThrough);
}

}  // namespace

bool ZQPluginsBinding::IsAnyVideoAdAvaileable() {
    auto isOnline = Device::Current().facts.reachability != Reachability::None;
    return isOnline && IsInitialized && _rvc && _rvc->IsReady() && !_rvc->IsShowing();
}

bool ZQPluginsBinding::ItsFreeRV() const {
    if (firstRVForFree) return true;
    return !isInReview && RV_FREE_REWARD_INTERVAL > 0 &&
           resultScreenRewardVideoCounter >= RV_FREE_REWARD_INTERVAL;
}

void ZQPluginsBinding::ShowVideo(BonusType bonus) {
    if (bonus == BonusType::none) return;
    // A ticket replaces the video, so it can be used even while another video is awaited. The ticket for the
    // awaited video itself can't be used: it is spent when that video closes.
    auto isReady = IsInitialized || *videoPlayer;
    auto hasFreeTicket = Balances::TicketsAmount > (hasTicketForVideo ? 1 : 0);
    if (isReady && hasFreeTicket && Balances::TrySpendTickets(1)) return GrantReward(bonus);
    ShowVideoWithoutTicket(bonus);
}

void ZQPluginsBinding::ShowVideoWithoutTicket(BonusType bonus) {
    if (bonus == BonusType::none) return;
    if (!IsInitialized && !*videoPlayer) return RefuseReward(bonus, VideoEnd::Failed);
    if (IsVideoAwaited()) return;
    bonusType = bonus;
    videoTime.Take();
    videoSilence.Take();
    videoBackKey.Take();
    Screen::Current().sleepTimeout = Screen::SleepNever;
    if (auto waiting = FindWindow<WaitingWindow>()) waiting->Show();
    // The number tells whether this is the answer to the current request, or a late or repeated one
    auto ended = [self = WeakRef(this), request = ++videoRequests](VideoEnd end) {
        if (self && request == self->videoRequests) self->VideoEnded(end);
    };
    if (*videoPlayer) {
        (*videoPlayer)(bonus, ended);
    } else {
        // Start this last: it may call `ended` at once, which undoes the preparations above.
        StartRoutine(videoWait = CacheVideoAdAndShow(*this, ended));
    }
}

/// Shows a partner's video as soon as one is ready. After some seconds, or without partners, shows our own.
Routine ZQPluginsBinding::CacheVideoAdAndShow(ZQPluginsBinding& self,
                                              std::function<void(VideoEnd end)> ended) {
    constexpr int Checks = 14, ChecksBeforeOurs = 12;
    constexpr float SecondsBetween = 0.5f;
    auto checks = DisplayAppPanel::CanShowAnyVideoReward() ? ChecksBeforeOurs : Checks;
    if (!self._rvc || self._rvc->Providers().empty()) checks = 0;
    for (int check = 1; check <= checks; ++check) {
        if (self.IsVideoAvailable(self.bonusType)) {
            co_return self._rvc->Show(
                [ended, binding = WeakRef(&self)](auto& result) {
                    // The binding is null if its scene has ended.
                    if (!binding && result->WasRewarded) return CreditLateVideo(result);
                    ended(result->WasRewarded  ? VideoEnd::Watched
                          : result->WasSuccess ? VideoEnd::ClosedEarly
                                               : VideoEnd::Failed);
                },
                PlacementOf(self.bonusType));
        }
        if (check < checks) co_yield RealSeconds(SecondsBetween);
    }
    self.ownVideo = DisplayAppController::VideoCloseEvent.Add([ended] { ended(VideoEnd::Watched); });
    if (!DisplayAppController::TryShowRewardVideo()) ended(VideoEnd::Failed);
}

void ZQPluginsBinding::OnFrame() {
    if (!IsVideoAwaited() || hasTicketForVideo) return;
    auto isEarned =
        shownVideo ? shownVideo->WasRewarded : ownVideo.IsConnected() && DisplayAppPanel::CanBeClosed();
    if (!isEarned) return;
    hasTicketForVideo = true;
    if (shownVideo) creditedVideo = shownVideo;
    GiveTicket();
}

void ZQPluginsBinding::VideoDisplayed() {
    if (!IsVideoAwaited()) return;
    LetTouchesThrough(false);
    auto provider = _rvc->CurrentProvider();
    auto result = provider ? provider->CurrentResult() : nullptr;
    // If a partner shows another video after the requested one, the player keeps the ticket for the first.
    if (result != shownVideo) hasTicketForVideo = false;
    shownVideo = result;
}

void ZQPluginsBinding::LetGameGoOn() {
    StopRoutine(videoWait);
    ownVideo.Disconnect();
    shownVideo = nullptr;
    videoTime.Release();
    videoSilence.Release();
    videoBackKey.Release();
    Screen::Current().sleepTimeout = Screen::SleepAsSystemSays;
    LetTouchesThrough(true);
}

/// Resumes the game first, then grants or refuses the reward.
void ZQPluginsBinding::VideoEnded(VideoEnd end) {
    auto bonus = std::exchange(bonusType, BonusType::none);
    if (bonus == BonusType::none) return;
    // If the previous scene had requested the same video, the player already has a ticket for it.
    auto hasTicket = std::exchange(hasTicketForVideo, false) || (shownVideo && shownVideo == *creditedVideo);
    LetGameGoOn();
    if (auto waiting = FindWindow<WaitingWindow>()) waiting->Hide();
    // The reward may be earned even if the end is a failure, for example because the SDK was stopped.
    auto isEarned = hasTicket && Balances::TrySpendTickets(1);
    isEarned || end == VideoEnd::Watched ? GrantReward(bonus) : RefuseReward(bonus, end);
}

void ZQPluginsBinding::GrantReward(BonusType bonus) {
    AdBreaks::ResetInterval();
    if (RemoteValue::GetParameter("_GAME_INTERSTITIAL_RESET_AFTER_VIDEO", true))
        ResetInterstitial(true, true);
    if (bonus == BonusType::mission_completed_reward) ++*resultScreenRewardVideoCounter;
    OnVideoWatchedAction.RaiseLogged(ListenerError, bonus);
    Storage::Current().Save();
    PlaySound("take_money");
}

/// Rewards a video whose request has already been refused, or whose scene has ended. The window that
/// requested it may be closed, so the player gets a ticket, which he can use for any reward.
void ZQPluginsBinding::CreditLateVideo(const Video& video) {
    AdBreaks::ResetInterval();
    // The message about the refusal may still be shown.
    auto message = FindWindow<QuestionWindow>();
    auto tells = [&](auto& key) { return message && message->Reason() == key; };
    if (tells(LocalizeKeys::WatchWholeVideo_Key) || tells(LocalizeKeys::NoVideo_Key)) message->Hide();
    if (std::exchange(*creditedVideo, video) != video) GiveTicket();
    PlaySound("take_money");
}

void ZQPluginsBinding::RefuseReward(BonusType bonus, VideoEnd end) {
    OnVideoRefusedAction.RaiseLogged(ListenerError, bonus);
    TellOfNoVideo(end == VideoEnd::ClosedEarly);
}

}  // namespace Game
