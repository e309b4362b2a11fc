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

// Videos that pay. Each request ends in OnVideoWatchedAction or OnVideoRefusedAction; the game stands still
// and silent until then:
//
//     ShowVideo ─┬─ a ticket ──────────────────────────────────────┬─ watched
//                └─ a partner's, some seconds to get ready ─┬──────┘
//                   └─ or our own ─ or none ────────────────┴─ refused
//
// A video that a partner begins after he was given up, and that is watched to its end, gives a ticket.

namespace Game {
namespace {

void TellOfNoVideo(bool wasClosedEarly) {
    using Keys = LocalizeKeys;
    auto window = FindWindow<QuestionWindow>();
    if (!window) return;
    if (wasClosedEarly) {
        window->Apologize(Keys::WatchWholeVideo_Key, Keys::WatchWholeVideo_Default);
    } else {
        window->Apologize(Keys::NoVideo_Key, Keys::NoVideo_Default);
    }
}

/// The row's name: where in the game the video was asked for.
std::string PlacementOf(ZQPluginsBinding::BonusType bonus) {
    for (auto& row : TypeOf<ZQPluginsBinding::BonusType>().Rows()) {
        if (row.value == static_cast<int64_t>(bonus)) return row.name;
    }
    return "none";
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
    if (!IsInitialized && !*videoPlayer) return RefuseReward(bonus, VideoEnd::Failed);
    if (Balances::TrySpendTickets(1)) return GrantReward(bonus);  // whoever waits for a video goes on
    if (IsVideoAwaited()) return;
    bonusType = bonus;
    videoTime.Take();
    videoSilence.Take();
    videoBackKey.Take();
    Screen::Current().sleepTimeout = Screen::SleepNever;
    if (auto waiting = FindWindow<WaitingWindow>()) waiting->Show();
    // An answer that comes late or twice may not be taken for that to the next request.
    auto ended = [self = WeakRef(this), request = ++videoRequests](VideoEnd end) {
        if (self && request == self->videoRequests) self->VideoEnded(end);
    };
    if (*videoPlayer) {
        (*videoPlayer)(bonus, ended);
    } else {
        StartRoutine(videoWait = CacheVideoAdAndShow(*this, ended));  // it may end before it returns
    }
}

/// Gives a partner's video some seconds to get ready, if there is any partner.
Routine ZQPluginsBinding::CacheVideoAdAndShow(ZQPluginsBinding& self,
                                              std::function<void(VideoEnd end)> ended) {
    constexpr int Checks = 14, ChecksBeforeOurs = 12;
    constexpr float SecondsBetween = 0.5f;
    auto checks = DisplayAppPanel::CanShowAnyVideoReward() ? ChecksBeforeOurs : Checks;
    if (!self._rvc || self._rvc->Providers().empty()) checks = 0;
    for (int check = 1; check <= checks; ++check) {
        if (self.IsVideoAvailable(self.bonusType)) {
            co_return self._rvc->Show(
                [ended](auto& result) {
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

void ZQPluginsBinding::VideoDisplayed() {
    if (IsVideoAwaited()) LetTouchesThrough(false);
}

void ZQPluginsBinding::LetGameGoOn() {
    StopRoutine(videoWait);
    ownVideo.Disconnect();
    videoTime.Release();
    videoSilence.Release();
    videoBackKey.Release();
    Screen::Current().sleepTimeout = Screen::SleepAsSystemSays;
    LetTouchesThrough(true);
}

/// However it ended, the game goes on before anybody hears of it.
void ZQPluginsBinding::VideoEnded(VideoEnd end) {
    auto bonus = std::exchange(bonusType, BonusType::none);
    if (bonus == BonusType::none) return;
    LetGameGoOn();
    if (auto waiting = FindWindow<WaitingWindow>()) waiting->Hide();
    end == VideoEnd::Watched ? GrantReward(bonus) : RefuseReward(bonus, end);
}

void ZQPluginsBinding::GrantReward(BonusType bonus) {
    AdBreaks::ResetInterval();
    if (RemoteValue::GetParameter("_GAME_INTERSTITIAL_RESET_AFTER_VIDEO", true))
        ResetInterstitial(true, true);
    if (bonus == BonusType::mission_completed_reward) ++*resultScreenRewardVideoCounter;
    OnVideoWatchedAction.RaiseLogged(ListenerError, bonus);
    PlaySound("take_money");
}

/// Its request has been refused, and whoever made it may be gone: a ticket is good for any other reward.
void ZQPluginsBinding::CreditLateVideo() {
    AdBreaks::ResetInterval();
    Balances::TicketsAmount += 1;
    PlaySound("take_money");
}

void ZQPluginsBinding::RefuseReward(BonusType bonus, VideoEnd end) {
    OnVideoRefusedAction.RaiseLogged(ListenerError, bonus);
    TellOfNoVideo(end == VideoEnd::ClosedEarly);
}

}  // namespace Game
