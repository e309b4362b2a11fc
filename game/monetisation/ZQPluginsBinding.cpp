#include "game/monetisation/ZQPluginsBinding.h"

#include <algorithm>

#include "game/base/FindWindow.h"
#include "game/base/LocalizeKeys.h"
#include "game/base/LocalizeString.h"
#include "game/base/PlaySound.h"
#include "game/base/RemoteValue.h"
#include "game/shell/values/ResourcesHUD.h"
#include "game/shell/windows/MessageWindows.h"
#include "platform/scene/World.h"
#include "sdk/ads/IAdvertisementsService.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {
namespace {

using Veltrane::Advertisements::AdvertisementsServiceExtensions;
using Veltrane::Advertisements::IAdvertisementsService;

void TellOfNoVideo(bool wasClosedEarly) {
    auto text = &LocalizeString::GetLocalize;
    using Keys = LocalizeKeys;
    auto reason = wasClosedEarly ? text(Keys::WatchWholeVideo_Key, Keys::WatchWholeVideo_Default)
                                 : text(Keys::NoVideo_Key, Keys::NoVideo_Default);
    if (auto window = FindWindow<QuestionWindow>())
        window->Show(text(Keys::Sorry_Key, Keys::Sorry_Default), reason,
                     text(Keys::Ok_Key, Keys::Ok_Default));
}

/// The row's name: where in the game the video was asked for.
std::string PlacementOf(ZQPluginsBinding::BonusType bonus) {
    constexpr const char* Names[] = {"mission_completed_reward", "video_button_reward",
                                     "upgrade_button_video_reward", "ad_breark_video_reward",
                                     "video_atm_reward"};
    auto row = static_cast<size_t>(bonus);
    return row < std::size(Names) ? Names[row] : "none";
}

auto RewardedVideos() {
    return AdvertisementsServiceExtensions::GetRewardedController(Core::GetService<IAdvertisementsService>());
}
auto Banner() {
    return AdvertisementsServiceExtensions::GetBannerController(Core::GetService<IAdvertisementsService>());
}

/// Elsewhere it would lie on keys.
bool LeavesRoomForBanner(const Veltrane::UI::IWindow& window) {
    constexpr std::string_view Windows[] = {"Question Window", "Rate Me Window", "Mission"};
    return std::ranges::find(Windows, window.Key()) != std::end(Windows);
}

}  // namespace

void ZQPluginsBinding::OnStart() {
    auto tell = [] { InitializationEvent.Raise(); };
    fetched = RemoteValue::RemoteConfigLoadingSucceeded.Add(tell);
    failed = RemoteValue::RemoteConfigLoadingFailed.Add(tell);
    if (Core::IsInitializing()) {
        started = Core::InitializationSucceeded.Add(this, &ZQPluginsBinding::FetchRemoteValues);
    } else {
        FetchRemoteValues();
    }
    if (!Core::UI) return;
    windowShows = Core::UI->WindowWillShow().Add([](Veltrane::UI::IWindow& window) {
        auto banner = LeavesRoomForBanner(window) ? Banner() : nullptr;
        if (banner) banner->Show(window.Key());
    });
    windowHides = Core::UI->WindowWillHide().Add([](Veltrane::UI::IWindow& window) {
        auto banner = LeavesRoomForBanner(window) ? Banner() : nullptr;
        if (banner) banner->Hide();
    });
}

void ZQPluginsBinding::FetchRemoteValues() {
    if (!RemoteValue::IsFetching()) RemoteValue::InitializeAndFetch(false);
}

void ZQPluginsBinding::OnDestroy() {
    time.Release();
    silence.Release();
    if (auto banner = Banner(); banner && banner->IsShowing()) banner->Hide();
}

void ZQPluginsBinding::ShowVideo(BonusType bonus) {
    if (ResourcesHUD::TrySpendTickets(1)) {
        GrantReward(bonus);
        return;
    }
    if (IsVideoAwaited()) return;
    awaited = bonus;
    auto videos = RewardedVideos();
    if (!*videoPlayer && (!videos || videos->Providers().empty())) {
        VideoEnded(VideoEnd::Failed);
        return;
    }
    time.Take();
    silence.Take();
    if (auto waiting = FindWindow<WaitingWindow>()) waiting->Show();
    auto ended = [self = Ref(this), isAnswered = std::make_shared<bool>()](VideoEnd end) {
        // A second answer may not be taken for that to the next request.
        if (!std::exchange(*isAnswered, true) && self) self->VideoEnded(end);
    };
    if (*videoPlayer) {
        (*videoPlayer)(bonus, ended);
    } else {
        StartRoutine(PlayVideo(bonus, ended));
    }
}

/// Gives the next video some seconds to get ready.
Routine ZQPluginsBinding::PlayVideo(BonusType bonus, std::function<void(VideoEnd end)> ended) {
    constexpr int Checks = 14;
    constexpr float SecondsBetween = 0.5f;
    for (int check = 1; check <= Checks; ++check) {
        auto rewarded = RewardedVideos();
        if (rewarded && rewarded->IsReady()) {
            rewarded->Show(
                [ended](auto& result) {
                    ended(result->WasRewarded  ? VideoEnd::Watched
                          : result->WasSuccess ? VideoEnd::ClosedEarly
                                               : VideoEnd::Failed);
                },
                PlacementOf(bonus));
            co_return;
        }
        if (check < Checks) co_yield RealSeconds(SecondsBetween);
    }
    ended(VideoEnd::Failed);
}

void ZQPluginsBinding::VideoEnded(VideoEnd end) {
    auto bonus = std::exchange(awaited, BonusType::none);
    time.Release();
    silence.Release();
    if (bonus == BonusType::none) return;
    if (auto waiting = FindWindow<WaitingWindow>()) waiting->Hide();
    if (end == VideoEnd::Watched) {
        GrantReward(bonus);
    } else {
        OnVideoRefusedAction.Raise(bonus);
        TellOfNoVideo(end == VideoEnd::ClosedEarly);
    }
}

void ZQPluginsBinding::GrantReward(BonusType bonus) {
    GameplayInterstitials::ResetInterval();
    OnVideoWatchedAction.Raise(bonus);
    PlaySound("take_money");
}

void RegisterZQPluginsBinding(TypeRegistry& types) {
    AddComponent<ZQPluginsBinding>(types, "Game.ZQPluginsBinding");
}

}  // namespace Game
