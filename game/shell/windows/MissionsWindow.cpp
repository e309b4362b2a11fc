#include "game/shell/windows/MissionsWindow.h"

#include "game/shell/values/Show.h"

namespace Game {

void MissionsWindow::Describe(TypeBuilder<MissionsWindow>&) {}

void MissionsWindow::OnWillShow() { StandardWindow::OnWillShow(); }
void MissionsWindow::ShowFirstMissionTutorial() {}
void MissionsWindow::HideFirstMissionTutorial() {}
void MissionsWindow::ShowStartNextMissionTutorial() { SetActive(tutorialStartNextMission, true); }
void MissionsWindow::HideStartNextMissionTutorial() { SetActive(tutorialStartNextMission, false); }
void MissionsWindow::UpdateView() {}
void MissionsWindow::ActivateMission(int32_t /*missionID*/) {}

void RegisterMissionsWindow(TypeRegistry& types) {
    AddComponent<MissionsWindow, Veltrane::UI::StandardWindow>(types, "Game.MissionsWindow");
}

}  // namespace Game
