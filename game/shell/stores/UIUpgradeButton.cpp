#include "game/shell/stores/UIUpgradeButton.h"

#include "game/base/PlaySound.h"
#include "game/base/Rounding.h"
#include "game/base/Show.h"
#include "game/money/Balances.h"
#include "game/money/UpgradeController.h"
#include "game/shell/stores/StoreWindow.h"
#include "platform/storage/Storage.h"

namespace Game {
void UIUpgradeButton::Describe(TypeBuilder<UIUpgradeButton>& type) {
    type.Field<&UIUpgradeButton::upgradeName>()
        .Field<&UIUpgradeButton::lvlLabel>()
        .Field<&UIUpgradeButton::priceLabel>()
        .Field<&UIUpgradeButton::upgradeAudioName>()
        .Field<&UIUpgradeButton::buttonOffImage>()
        .Field<&UIUpgradeButton::forMoneyContainer>()
        .Field<&UIUpgradeButton::forVideoContainer>()
        .Method("OnButtonClicked", &UIUpgradeButton::OnButtonClicked)
        .Method("Upgrade", &UIUpgradeButton::Upgrade);
}

void UIUpgradeButton::OnCreate() {
    UpgradeController::OnUpgradeIncreased.Add(this, [this](auto&) { isStale = true; });
    UpdateView();    // the button may be drawn before OnStart()
    isStale = true;  // read everything again later: code that creates a button sets upgradeName after this
}

void UIUpgradeButton::OnStart() {
    UpdateView();
    IAdvertisements::OnVideoWatchedAction.Add(this, &UIUpgradeButton::OnVideoWatched);
}

void UIUpgradeButton::LookUp() {
    auto upgrades = UpgradeController::Instance->Get();
    if (!upgrades || !std::exchange(isStale, false)) return;
    level = upgrades->GetUpgradeLevel(upgradeName);
    cost = WholePart(upgrades->GetCost(upgradeName));
    ShowNumber(lvlLabel, level);
    ShowNumber(priceLabel, cost);
}

bool UIUpgradeButton::CanRise() {
    LookUp();
    return level < UpgradeController::HighestLevel;
}
bool UIUpgradeButton::IsEnoughMoney() { return CanRise() && cost <= Balances::MoneyAmount; }

void UIUpgradeButton::UpdateView() {
    auto isEnough = IsEnoughMoney();
    if (isEnough) isForVideo = false;
    SetActive(forMoneyContainer, !isForVideo && CanRise());
    SetActive(forVideoContainer, isForVideo);
    SetActive(buttonOffImage, !isEnough && !isForVideo);
}

void UIUpgradeButton::OnButtonClicked() {
    if (!CanRise()) return;
    Storage::Batch purchase(Storage::Current());  // save payment and purchase together
    if (isForVideo) {
        if (auto binding = IAdvertisements::Instance())
            binding->ShowVideo(IAdvertisements::BonusType::upgrade_button_video_reward);
    } else if (Balances::TrySpendMoney(cost)) {
        Upgrade();
    } else {
        StoreWindow::Open();
    }
}

void UIUpgradeButton::OnVideoWatched(IAdvertisements::BonusType bonusType) {
    if (bonusType != IAdvertisements::BonusType::upgrade_button_video_reward || !isForVideo) return;
    isForVideo = false;
    Upgrade();
}

void UIUpgradeButton::Upgrade() {
    auto upgrades = UpgradeController::Instance->Get();
    if (auto upgrade = upgrades ? upgrades->GetUpgrade(upgradeName) : nullptr) upgrade->IncreaseUpgrade(1);
    UpdateView();
    if (!upgradeAudioName.empty()) PlaySound(upgradeAudioName);
}

void RegisterUIUpgradeButton(TypeRegistry& types) {
    AddComponent<UIUpgradeButton>(types, "Game.UIUpgradeButton");
}

}  // namespace Game
