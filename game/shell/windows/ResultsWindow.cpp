#include "game/shell/windows/ResultsWindow.h"

#include "game/shell/missions/GameManager.h"

namespace Game {

void ResultsWindow::ShowResultPage(bool /*isWin*/) {
    GameManager::IsGamePaused = true;
    Show();
    OnShowResultsWindowEvent.Raise();
}

void ResultsWindow::OnShown() {
    IsShown = true;
    HudWindow::OnShown();
    OnShowResultsWindowEvent.Raise();
}

void ResultsWindow::OnWillHide() {
    IsShown = false;
    HudWindow::OnWillHide();
}

void ResultsWindow::OnHidden() {
    GameManager::IsGamePaused = false;
    IsShown = false;
    HudWindow::OnHidden();
}

void ResultsWindow::OnDisable() {
    IsShown = false;
    HudWindow::OnDisable();
}

void RegisterResultsWindow(TypeRegistry& types) {
    AddComponent<ResultsWindow, Veltrane::UI::HudWindow>(types, "Game.ResultsWindow");
}

}  // namespace Game
