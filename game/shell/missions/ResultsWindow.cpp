#include "game/shell/missions/ResultsWindow.h"

#include "game/shell/missions/GameManager.h"

namespace Game {

void ResultsWindow::ShowResultPage(bool /*isWin*/) {
    GameManager::IsGamePaused = true;
    Show();
    OnShowResultsWindowEvent.Raise();
}

void ResultsWindow::OnShown() {
    IsShown = true;
    StandardWindow::OnShown();
    OnShowResultsWindowEvent.Raise();
}

void ResultsWindow::OnWillHide() {
    IsShown = false;
    StandardWindow::OnWillHide();
}

void ResultsWindow::OnHidden() {
    GameManager::IsGamePaused = false;
    IsShown = false;
    StandardWindow::OnHidden();
}

void ResultsWindow::OnDisable() {
    IsShown = false;
    StandardWindow::OnDisable();
}

void RegisterResultsWindow(TypeRegistry& types) {
    AddComponent<ResultsWindow, Veltrane::UI::StandardWindow>(types, "Game.ResultsWindow");
}

}  // namespace Game
