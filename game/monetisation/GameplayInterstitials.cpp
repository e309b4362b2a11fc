#include "game/monetisation/GameplayInterstitials.h"

#include <limits>

#include "game/base/FindWindow.h"
#include "game/base/RemoteValue.h"
#include "game/missions/MissionProgress.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/stores/AdBrakeWindow.h"
#include "platform/core/Clock.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {
namespace {

bool IsPlaying() {
    auto window = Core::UI ? Core::UI->GetCurrentFocusedWindow() : nullptr;
    return !window || dynamic_cast<GameplayWindow*>(window);
}

}  // namespace

void GameplayInterstitials::Describe(TypeBuilder<GameplayInterstitials>& type) {
    type.Field<&GameplayInterstitials::startInterval>()
        .Field<&GameplayInterstitials::defaultInterval>()
        .Method("ResetInterval", &GameplayInterstitials::ResetInterval);
}

void GameplayInterstitials::OnCreate() {
    Ins = this;
    AdBreaks::OnResetInterval.Add(this, &GameplayInterstitials::ResetInterval);
    IAdvertisements::OnVideoWatchedAction.Add(this, [](auto) { ResetInterval(); });
    if (RemoteValue::IsRemoteConfigLoaded()) {
        ZQInited();
    } else {
        RemoteValue::RemoteConfigLoadingSucceeded.Add(this, &GameplayInterstitials::ZQInited);
    }
}

void GameplayInterstitials::ZQInited() {
    if (std::exchange(*initialized, true)) return;
    TimeToInterstitial = RemoteValue::GetParameter("_GAME_FORCED_INTERSTITIAL_FIRST_SHOWING", startInterval);
}

/// If the remaining time is already longer than an interval, it stays. After the first missions, or if the
/// interval is 0, the countdown never ends, so that no further interstitial comes.
void GameplayInterstitials::ResetInterval() {
    if (!initialized) return;
    auto own = Ins->Get() ? Ins->Get()->defaultInterval : 120.0f;
    auto interval = RemoteValue::GetParameter("_GAME_FORCED_INTERSTITIAL_INTERVAL", own);
    if (TimeToInterstitial < interval) TimeToInterstitial = interval;
    auto lastMission = RemoteValue::GetParameter("_GAME_FORCED_INTERSTITIAL_UNTIL_MISSION", 4);
    if (MissionProgress::CurrentMission >= lastMission || interval <= 0)
        TimeToInterstitial = std::numeric_limits<float>::max();
}

/// Counts down, but not in menus. At the end of the countdown, an AdBrakeWindow announces the interstitial,
/// and requests it some seconds later. If the scene has no such window, requests it without an announcement.
/// Does the same if no interstitial is due yet, because the number of requests decides when the next one is.
void GameplayInterstitials::OnFrame() {
    if (!initialized || !IsPlaying()) return;
    *TimeToInterstitial -= Clock::Current().Delta();
    if (TimeToInterstitial > 0) return;
    ResetInterval();
    if (IAdvertisements::isInReview) return;
    auto binding = IAdvertisements::Instance();
    if (!binding) return;
    if (auto window = FindWindow<AdBrakeWindow>(); window && binding->IsInterstitialDue()) {
        window->TryShow();
    } else {
        binding->TryShowInterstitialByAdBreak(1);
    }
}

void RegisterGameplayInterstitials(TypeRegistry& types) {
    AddComponent<GameplayInterstitials>(types, "Game.GameplayInterstitials");
}

}  // namespace Game
