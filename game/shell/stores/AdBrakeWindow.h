#pragma once

#include "game/base/IAdvertisements.h"
#include "game/base/Stored.h"
#include "sdk/localization/Label.h"
#include "sdk/ui/HudWindow.h"

namespace Game {

/// Announces an advertisement a few seconds before it shows. Until then, the player can choose to watch a
/// video for money instead.
class AdBrakeWindow : public Veltrane::UI::HudWindow {
public:
    static void Describe(TypeBuilder<AdBrakeWindow>& type);

    /// Money added to the reward; grows with each break.
    static inline const StoredInt AdBreakRewardBonus{"AdBreakRewardBonus", 100};
    static inline Static<bool> IsAdShowing{false};

    Ref<Veltrane::UI::Label> timerLabel;
    Ref<Veltrane::UI::Label> earningsLabel;  ///< its translation contains the amount as {0}

    float timer = 6;  ///< the countdown to the advertisement, in seconds
    bool rewardGranted = false, timerOff = false;

    void TryShow();
    void EarningsButton();
    void OnVideoWatched(IAdvertisements::BonusType bonusType);
    void GrantingsReward();

    void OnCreate() override;
    void OnFrame() override;

protected:
    void OnShown() override;

private:
    static float Reward();
    void ShowReward();
    void EndBreak();

    int32_t shownSeconds = -1;
};

}  // namespace Game
