#include "game/shell/stores/AdBrakeWindow.h"

#include <algorithm>

#include "game/base/Rounding.h"
#include "game/money/Balances.h"
#include "game/money/UpgradeController.h"
#include "platform/core/Clock.h"

namespace Game {
namespace {

float AverageCost() {
    auto upgrades = UpgradeController::Instance->Get();
    return upgrades ? upgrades->GetAvgCost() : 0;
}

}  // namespace

void AdBrakeWindow::Describe(TypeBuilder<AdBrakeWindow>& type) {
    type.Field<&AdBrakeWindow::timerLabel>()
        .Field<&AdBrakeWindow::earningsLabel>()
        .Method("TryShow", &AdBrakeWindow::TryShow)
        .Method("EarningsButton", &AdBrakeWindow::EarningsButton);
}

void AdBrakeWindow::OnCreate() {
    HudWindow::OnCreate();
    IAdvertisements::OnVideoWatchedAction.Add(this, &AdBrakeWindow::OnVideoWatched);
}

float AdBrakeWindow::Reward() { return AverageCost() * 3 + static_cast<float>(AdBreakRewardBonus); }

void AdBrakeWindow::ShowReward() {
    if (earningsLabel) earningsLabel->SetParameter(0, NumberText(Reward()));
}

void AdBrakeWindow::TryShow() {
    rewardGranted = timerOff = false;
    timer = 6;
    ShowReward();
    IsAdShowing = true;
    Show();
}

void AdBrakeWindow::OnShown() {
    ShowReward();
    HudWindow::OnShown();
}

void AdBrakeWindow::OnFrame() {
    timer = std::clamp(timer - Clock::Current().Delta(), 0.0f, 10.0f);
    auto seconds = WholePart(timer);
    if (timerLabel && std::exchange(shownSeconds, seconds) != seconds)
        timerLabel->SetTextDirectly(NumberText(seconds));
    if (timer > 1 || rewardGranted || timerOff) return;
    timerOff = true;
    if (auto binding = IAdvertisements::Instance()) binding->TryShowInterstitialAd();
    EndBreak();
}

void AdBrakeWindow::EarningsButton() {
    if (rewardGranted || timerOff) return;  // the break is over, and the window is about to disappear
    if (auto binding = IAdvertisements::Instance())
        binding->ShowVideo(IAdvertisements::BonusType::ad_breark_video_reward);
}

void AdBrakeWindow::OnVideoWatched(IAdvertisements::BonusType bonusType) {
    if (bonusType == IAdvertisements::BonusType::ad_breark_video_reward) GrantingsReward();
}

void AdBrakeWindow::GrantingsReward() {
    rewardGranted = true;
    timerOff = false;
    Balances::MoneyAmount += WholePart(Reward());
    EndBreak();
}

void AdBrakeWindow::EndBreak() {
    Hide();
    AdBreakRewardBonus = Saturated(int64_t{AdBreakRewardBonus} + WholePart(AverageCost()) / 2);
    IsAdShowing = false;
}

void RegisterAdBrakeWindow(TypeRegistry& types) {
    AddComponent<AdBrakeWindow, Veltrane::UI::HudWindow>(types, "Game.AdBrakeWindow");
}

}  // namespace Game
