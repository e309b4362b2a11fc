#include "game/shell/hud/TutorialGangster.h"

#include "game/base/Rounding.h"
#include "game/base/Show.h"
#include "game/missions/MissionController.h"
#include "game/money/Balances.h"
#include "game/money/UpgradeController.h"
#include "game/shell/hud/TutorialManager.h"

namespace Game {

void TutorialGangster::Describe(TypeBuilder<TutorialGangster>& type) {
    type.Field<&TutorialGangster::tutorialUpgradeVehicleButtons>()
        .Method("ShowTutorialStep", &TutorialGangster::ShowTutorialStep)
        .Method("HideTutorialUpgradeVehicleButtons", &TutorialGangster::HideTutorialUpgradeVehicleButtons);
}

void TutorialGangster::OnCreate() {
    MissionController::OnMissionActivatedEvent.Add(this, [this](int32_t) {
        if (auto steps = TutorialManager::Instance->Get()) steps->HideStep(TutorialManager::TakeFirstMission);
        TeachUpgrading();
    });
}

void TutorialGangster::OnStart() { SetAllActive(tutorialUpgradeVehicleButtons, false); }

void TutorialGangster::OnTutorialStepEnd(const TutorialStep& step) {
    if (step.name == TutorialManager::UseJoystick) ShowTutorialStep(TutorialManager::TakeFirstMission, 2);
}

void TutorialGangster::ShowTutorialStep(const std::string& stepName, float delay) {
    StartRoutine(ShowLater(stepName, delay));
}

Routine TutorialGangster::ShowLater(std::string stepName, float delay) {
    co_yield Seconds(delay);
    if (stepName == TutorialManager::TakeFirstMission && MissionController::AnyMissionWasActivated) co_return;
    if (auto steps = TutorialManager::Instance->Get()) steps->ShowStep(stepName);
}

void TutorialGangster::TeachUpgrading() {
    bool needsHint = MissionProgress::IsBonusMissionActive;
    SetAllActive(tutorialUpgradeVehicleButtons, needsHint && !TutorialUpgradeVehicleButtonsShowed);
    if (needsHint && !TutorialMoneyGivenUpgradeVehicle) GiveMoney();
}

/// Gives the price of one upgrade and a little more, so that the player can try it.
void TutorialGangster::GiveMoney() {
    auto upgrades = UpgradeController::Instance->Get();
    Balances::MoneyAmount += Saturated(int64_t{WholePart(upgrades ? upgrades->GetCost("turbo") : 0)} + 50);
    TutorialMoneyGivenUpgradeVehicle = true;
}

void TutorialGangster::HideTutorialUpgradeVehicleButtons() {
    SetAllActive(tutorialUpgradeVehicleButtons, false);
    TutorialUpgradeVehicleButtonsShowed = true;
}

void RegisterTutorialGangster(TypeRegistry& types) {
    AddComponent<TutorialGangster>(types, "Game.TutorialGangster");
}

}  // namespace Game
