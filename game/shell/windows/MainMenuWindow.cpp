#include "game/shell/windows/MainMenuWindow.h"

#include "game/base/FindWindow.h"
#include "game/base/Show.h"
#include "game/missions/MissionController.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/windows/GameManager.h"
#include "game/shell/windows/MissionsWindow.h"
#include "game/shell/windows/RateMeWindow.h"

namespace Game {

void MainMenuWindow::Describe(TypeBuilder<MainMenuWindow>& type) {
    type.Field<&MainMenuWindow::upgradeButtonsAnimation>()
        .Field<&MainMenuWindow::missionButtonAttentionIndicator>()
        .Field<&MainMenuWindow::startFirstMissionTutorials>()
        .Field<&MainMenuWindow::startNextMissionTutorials>()
        .Field<&MainMenuWindow::startButton>()
        .Field<&MainMenuWindow::OnUpgradeButtonShowed>()
        .Field<&MainMenuWindow::OnUpgradeButtonHidden>()
        .Field<&MainMenuWindow::showUpgradeButtonsAfterAttempts>()
        .Method("ShowFirstMissionTutorial", &MainMenuWindow::ShowFirstMissionTutorial)
        .Method("ShowMissions", &MainMenuWindow::ShowMissions)
        .Method("StartGameplayButton", &MainMenuWindow::StartGameplayButton)
        .Method("UpgradeButtonsState", &MainMenuWindow::UpgradeButtonsState)
        .Method("HideFirstMissionTutorial", &MainMenuWindow::HideFirstMissionTutorial)
        .Method("ShowNextMissionTutorial", &MainMenuWindow::ShowNextMissionTutorial)
        .Method("HideNextMissionTutorial", &MainMenuWindow::HideNextMissionTutorial);
}

void MainMenuWindow::StartGameplayButton() {
    if (startFirstMissionTutorialShown) return;
    if (auto manager = GameManager::Ins->Get()) manager->ResumeGame();
    if (MissionController::IsMissionInitialized) {
        if (auto game = FindWindow<GameplayWindow>()) game->Show();
    } else if (auto missions = FindWindow<MissionsWindow>()) {
        missions->Show();
    }
}

void MainMenuWindow::ShowMissions() {
    if (auto missions = FindWindow<MissionsWindow>()) missions->ShowFromMenu();
}

void MainMenuWindow::OnFrame() {
    SetActive(missionButtonAttentionIndicator, hasMissions && !MissionController::IsMissionInitialized);
}

// Hands that point at buttons, for tutorials

void MainMenuWindow::ShowFirstMissionTutorial() {
    if (StartFirstMissionTutorialShowed) return;
    if (MissionController::IsMissionInitialized || MissionController::AnyMissionWasActivated) {
        HideFirstMissionTutorial();
        return;
    }
    LeadToFirstMission(true);
}

void MainMenuWindow::HideFirstMissionTutorial() {
    LeadToFirstMission(false);
    StartFirstMissionTutorialShowed = true;
}

void MainMenuWindow::LeadToFirstMission(bool lead) {
    SetAllActive(startFirstMissionTutorials, lead);
    startFirstMissionTutorialShown = lead;
    if (startButton) startButton->SetInteractable(!lead);
}

void MainMenuWindow::ShowNextMissionTutorial() { SetAllActive(startNextMissionTutorials, true); }
void MainMenuWindow::HideNextMissionTutorial() { SetAllActive(startNextMissionTutorials, false); }

/// After the first two missions, shows hands that point at the list of missions, because the player now
/// chooses a mission himself for the first time.
Routine MainMenuWindow::LeadToNextMission(MainMenuWindow& menu) {
    co_yield Seconds(0.2f);
    co_yield IsClosed<RateMeWindow>();
    if (MissionController::CurrentMission != 2 || MissionController::IsMissionInitialized) co_return;
    menu.ShowNextMissionTutorial();
    if (auto missions = FindWindow<MissionsWindow>()) missions->ShowStartNextMissionTutorial();
}

// Called when this window shows and hides

void MainMenuWindow::OnWillShow() {
    auto missions = MissionController::Ins->Get();
    hasMissions = !missions || !missions->GetAvailableMissions().empty();
    ShowFirstMissionTutorial();
    StandardWindow::OnWillShow();
}

void MainMenuWindow::OnShown() {
    UpgradeButtonsState(HasEnoughAttempts());
    SetActive(upgradeButtonsAnimation, HasEnoughAttempts());
    StartRoutine(LeadToNextMission(*this));
    StandardWindow::OnShown();
}

void MainMenuWindow::OnWillHide() {
    UpgradeButtonsState(false);
    HideNextMissionTutorial();
    StandardWindow::OnWillHide();
}

void RegisterMainMenuWindow(TypeRegistry& types) {
    AddComponent<MainMenuWindow, Veltrane::UI::StandardWindow>(types, "Game.MainMenuWindow");
}

}  // namespace Game
