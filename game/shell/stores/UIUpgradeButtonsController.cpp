#include "game/shell/stores/UIUpgradeButtonsController.h"

#include <algorithm>

#include "game/base/Pick.h"
#include "game/base/Show.h"
#include "game/money/Balances.h"
#include "game/money/UpgradeController.h"
#include "game/shell/stores/UIUpgradeButton.h"

namespace Game {

void UIUpgradeButtonsController::Describe(TypeBuilder<UIUpgradeButtonsController>& type) {
    type.Field<&UIUpgradeButtonsController::upgradeButtons>()
        .Field<&UIUpgradeButtonsController::upgradeButtonsEffects>()
        .Field<&UIUpgradeButtonsController::upgradeButtonsTutorial>()
        .Method("ShowTutorial", &UIUpgradeButtonsController::ShowTutorial)
        .Method("NextTutorial", &UIUpgradeButtonsController::NextTutorial)
        .Method("HideTutorial", &UIUpgradeButtonsController::HideTutorial);
}

void UIUpgradeButtonsController::OnEnable() {
    StartRoutine(Highlight(*this));
    StartRoutine(BeginTutorial(*this));
}

void UIUpgradeButtonsController::OnFrame() {
    auto isAffordable = [](auto& button) { return button && button->IsEnoughMoney(); };
    allDisabled = std::ranges::none_of(upgradeButtons, isAffordable);
    if (IAdvertisements::isInReview) {
        for (auto& button : upgradeButtons) {
            if (button) button->isForVideo = false;
        }
        return;
    }
    auto isForVideo = [](auto& button) { return button && button->isForVideo; };
    if (allDisabled && std::ranges::none_of(upgradeButtons, isForVideo)) OfferVideo();
}

void UIUpgradeButtonsController::OfferVideo() {
    std::vector<UIUpgradeButton*> able;
    for (auto& button : upgradeButtons) {
        if (button && button->CanRise()) able.push_back(button);
    }
    if (!able.empty()) Pick(able)->isForVideo = true;
}

Routine UIUpgradeButtonsController::Highlight(UIUpgradeButtonsController& row) {
    if (row.upgradeButtonsEffects.empty()) co_return;
    co_yield Seconds(1);
    while (true) {
        for (size_t i = 0; i < std::min(row.upgradeButtonsEffects.size(), row.upgradeButtons.size()); ++i) {
            auto& effect = row.upgradeButtonsEffects[i];
            auto& button = row.upgradeButtons[i];
            if (button && button->CanBuy()) {
                if (effect && !effect->IsPlaying()) effect->Play();
                co_yield Seconds(0.5f);
            } else if (effect && effect->IsPlaying()) {
                effect->Stop();
            }
            co_yield EndOfFrame();
        }
        co_yield Seconds(1.5f);
    }
}

/// Whether the player has bought any upgrade, in this row or elsewhere. If so, the tutorial isn't needed.
static bool HasBought() {
    auto upgrades = UpgradeController::Instance->Get();
    return upgrades && upgrades->GetAvgUpgradeLevel(true) > 0;
}

/// Waits in real time, because the game time stands still while the menu is open.
Routine UIUpgradeButtonsController::BeginTutorial(UIUpgradeButtonsController& row) {
    co_yield RealSeconds(0.5f);
    int32_t step = UpgradeButtonTutorialIndex;
    auto isCurrent = [step] { return UpgradeButtonTutorialIndex == step; };
    auto isLesson = step < static_cast<int32_t>(row.upgradeButtonsTutorial.size());
    if (isLesson && !HasBought()) {
        row.ShowTutorial();
        co_yield Until([isCurrent] { return HasBought() || !isCurrent(); });
    }
    if (isLesson && isCurrent()) {
        row.NextTutorial();
    } else {
        row.ShowTutorial();
    }
}

/// If the player leaves while a lesson shows, this lesson is over, even if he has bought nothing. The next
/// time, he gets the lesson after it.
void UIUpgradeButtonsController::OnDisable() {
    if (Owner().IsEnding()) return;
    auto isShown = [](auto& lesson) { return lesson && lesson->IsActiveSelf(); };
    if (std::ranges::any_of(upgradeButtonsTutorial, isShown)) NextTutorial();
}

void UIUpgradeButtonsController::ShowTutorial() {
    constexpr int32_t FirstUpgrade = 50;
    int32_t step = UpgradeButtonTutorialIndex;
    if (step < static_cast<int32_t>(upgradeButtonsTutorial.size())) {
        Balances::MoneyAmount = std::max<int32_t>(Balances::MoneyAmount, FirstUpgrade);
    } else {
        IsTutorialCompleted = true;
    }
    SetOneActive(upgradeButtonsTutorial, step);
}

void UIUpgradeButtonsController::NextTutorial() {
    UpgradeButtonTutorialIndex = UpgradeButtonTutorialIndex + 1;
    ShowTutorial();
}

void UIUpgradeButtonsController::HideTutorial() {
    UpgradeButtonTutorialIndex = 0;
    SetAllActive(upgradeButtonsTutorial, false);
    StopAllRoutines();
    for (auto& effect : upgradeButtonsEffects) {
        if (effect) effect->Stop();
    }
}

void RegisterUIUpgradeButtonsController(TypeRegistry& types) {
    AddComponent<UIUpgradeButtonsController>(types, "Game.UIUpgradeButtonsController");
}

}  // namespace Game
