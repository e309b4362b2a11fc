#include "game/shell/stores/UIVideoRewardButton.h"

#include "game/base/Deeds.h"
#include "game/base/PlaySound.h"
#include "game/base/Rounding.h"
#include "game/base/Show.h"
#include "game/money/Balances.h"
#include "game/money/UpgradeController.h"

namespace Game {

void UIVideoRewardButton::Describe(TypeBuilder<UIVideoRewardButton>& type) {
    type.Field<&UIVideoRewardButton::moneyVideoRewardAmount>()
        .Field<&UIVideoRewardButton::redDiamondsVideoRewardAmount>()
        .Field<&UIVideoRewardButton::ticketsVideoRewardAmount>()
        .Field<&UIVideoRewardButton::moreMoneyPerVideo>()
        .Field<&UIVideoRewardButton::moreDiamondsPerVideo>()
        .Field<&UIVideoRewardButton::moneyAmountLabel>()
        .Field<&UIVideoRewardButton::redDiamondsAmountLabel>()
        .Field<&UIVideoRewardButton::ticketsAmountLabel>()
        .Method("TryWatchVideoButton", &UIVideoRewardButton::TryWatchVideoButton);
}

StoredInt UIVideoRewardButton::VideoWatched() const { return StoredInt("VideoWatched" + Owner().Name()); }

void UIVideoRewardButton::OnStart() {
    UpdateView();
    IAdvertisements::OnVideoWatchedAction.Add(this, &UIVideoRewardButton::AddReward);
    IAdvertisements::OnVideoRefusedAction.Add(this, [this](auto) { clicked = false; });
}

void UIVideoRewardButton::OnEnable() {
    clicked = false;
    UpdateView();
}

int32_t UIVideoRewardButton::DiamondsReward() const {
    return Saturated(redDiamondsVideoRewardAmount + int64_t{VideoWatched()} * moreDiamondsPerVideo);
}

void UIVideoRewardButton::UpdateView() {
    auto more = int64_t{VideoWatched()} * moreMoneyPerVideo;
    moneyReward = Saturated(moneyVideoRewardAmount + more);
    auto upgrades = UpgradeController::Instance->Get();
    if (upgrades && moneyAmountLabel) {
        auto cost = upgrades->GetAvgCost();
        moneyReward = WholePart(RoundTo(cost + cost + static_cast<float>(more), 50));
    }
    ShowNumber(moneyAmountLabel, moneyReward);
    ShowNumber(redDiamondsAmountLabel, DiamondsReward());
    ShowNumber(ticketsAmountLabel, ticketsVideoRewardAmount);
}

void UIVideoRewardButton::TryWatchVideoButton() {
    PlaySound("buy_inapp");
    auto binding = IAdvertisements::Instance();
    if (binding && !binding->IsVideoAwaited()) {
        clicked = true;
        auto bonus = IAdvertisements::BonusType::video_button_reward;
        // A ticket that costs a ticket would change nothing.
        ticketsVideoRewardAmount > 0 ? binding->ShowVideoWithoutTicket(bonus) : binding->ShowVideo(bonus);
    }
    Deeds::Tell("ad-dict");
    UpdateView();
}

void UIVideoRewardButton::AddReward(IAdvertisements::BonusType bonusType) {
    auto isAwaited = std::exchange(clicked, false);
    if (!isAwaited || bonusType != IAdvertisements::BonusType::video_button_reward) return;
    Balances::MoneyAmount += moneyReward;
    Balances::RedDiamondsAmount += DiamondsReward();
    Balances::TicketsAmount += ticketsVideoRewardAmount;
    VideoWatched() = VideoWatched() + 1;
    UpdateView();
}

void RegisterUIVideoRewardButton(TypeRegistry& types) {
    AddComponent<UIVideoRewardButton>(types, "Game.UIVideoRewardButton");
}

}  // namespace Game
