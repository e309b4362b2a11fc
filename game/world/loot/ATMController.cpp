#include "game/world/loot/ATMController.h"

#include "game/base/IAdvertisements.h"
#include "game/base/Rounding.h"
#include "game/money/Balances.h"
#include "game/money/UpgradeController.h"
#include "game/world/effects/WorldText.h"
#include "game/world/people/Player.h"
#include "platform/core/TypeSource.h"

namespace Game {

using BonusType = IAdvertisements::BonusType;

void ATMController::Describe(TypeBuilder<ATMController>& type) {
    type.Field<&ATMController::atmParent>().Field<&ATMController::cashText>().Method("OnClick",
                                                                                     &ATMController::OnClick);
}

int32_t ATMController::RoundTo(float value, int32_t roundTo) {
    return WholePart(Game::RoundTo(value, static_cast<float>(roundTo)));
}

int32_t ATMController::Payout() {
    constexpr float Upgrades = 4;
    auto upgrades = UpgradeController::Instance->Get();
    auto cost = upgrades ? upgrades->GetAvgCost() : 0;
    return RoundTo(cost * Upgrades + static_cast<float>(MoreMoneyPerVideo), 50);
}

void ATMController::OnClick() {
    auto advertisements = IAdvertisements::Instance();
    if (!advertisements || advertisements->IsVideoAwaited()) return;
    // Must be set before the call: if the player has a ticket, ShowVideo() gives the reward at once.
    isClicked = true;
    advertisements->ShowVideo(BonusType::video_atm_reward);
}

void ATMController::OnEnable() { StartRoutine(Watch(*this)); }

void ATMController::OnStart() {
    ShowPayout();
    IAdvertisements::OnVideoWatchedAction.Add(this, [this](BonusType bonus) {
        constexpr int32_t Raise = 100;
        if (bonus == BonusType::video_atm_reward && isClicked) {
            Balances::MoneyAmount += Payout();
            MoreMoneyPerVideo = Saturated(int64_t{MoreMoneyPerVideo} + Raise);
        }
        isClicked = false;
        ShowPayout();
    });
    IAdvertisements::OnVideoRefusedAction.Add(this, [this](BonusType) { isClicked = false; });
    if (atmParent) atmParent->SetActive(false);
}

void ATMController::ShowPayout() {
    if (cashText) cashText->SetText(std::to_string(Payout()) + "$");
}

bool ATMController::IsAvailable() const {
    constexpr float Reach = 60;
    auto player = Player::Instance->Get();
    return player && !IAdvertisements::isInReview &&
           (player->Owner().Position() - Owner().Position()).Length() < Reach;
}

Routine ATMController::Watch(ATMController& self) {
    co_yield Seconds(0.5f);
    while (true) {
        auto isAvailable = self.IsAvailable();
        if (self.atmParent) self.atmParent->SetActive(isAvailable);
        // Upgrades, or payouts at other machines, may have raised the payout.
        if (isAvailable) self.ShowPayout();
        co_yield Seconds(1);
    }
}

void RegisterATMController(TypeRegistry& types) { AddComponent<ATMController>(types, "Game.ATMController"); }

}  // namespace Game
