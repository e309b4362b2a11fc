#include "game/shell/windows/MainMenuWindow.h"

#include "game/shell/values/Show.h"

namespace Game {

void MainMenuWindow::Describe(TypeBuilder<MainMenuWindow>& type) {
    type.Field<&MainMenuWindow::upgradeButtonsAnimation>()
        .Field<&MainMenuWindow::missionButtonAttentionIndicator>()
        .Field<&MainMenuWindow::startFirstMissionTutorials>()
        .Field<&MainMenuWindow::startNextMissionTutorials>()
        .Field<&MainMenuWindow::OnUpgradeButtonShowed>()
        .Field<&MainMenuWindow::OnUpgradeButtonHidden>()
        .Field<&MainMenuWindow::showUpgradeButtonsAfterAttempts>()
        .Method("StartGameplayButton", &MainMenuWindow::StartGameplayButton);
}

void MainMenuWindow::OnFrame() {}
void MainMenuWindow::OnWillShow() { StandardWindow::OnWillShow(); }
void MainMenuWindow::OnShown() { StandardWindow::OnShown(); }
void MainMenuWindow::OnWillHide() { StandardWindow::OnWillHide(); }
void MainMenuWindow::StartGameplayButton() {}
void MainMenuWindow::ShowFirstMissionTutorial() {}
void MainMenuWindow::HideFirstMissionTutorial() {}
void MainMenuWindow::ShowNextMissionTutorial() { SetAllActive(startNextMissionTutorials, true); }
void MainMenuWindow::HideNextMissionTutorial() { SetAllActive(startNextMissionTutorials, false); }
void MainMenuWindow::UpgradeButtonsState(bool /*state*/) {}

void RegisterMainMenuWindow(TypeRegistry& types) {
    AddComponent<MainMenuWindow, Veltrane::UI::StandardWindow>(types, "Game.MainMenuWindow");
}

}  // namespace Game
