#include "game/shell/windows/MissionsWindow.h"

#include "game/base/FindWindow.h"
#include "game/base/PlaySound.h"
#include "game/base/Show.h"
#include "game/missions/MissionController.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/windows/MainMenuWindow.h"
#include "game/shell/windows/ShowLater.h"
#include "game/shell/windows/UIMission.h"
#include "platform/canvas/ScrollArea.h"
#include "sdk/effects/Effect.h"

namespace Game {

void MissionsWindow::Describe(TypeBuilder<MissionsWindow>& type) {
    type.Field<&MissionsWindow::uIMissionTemplate>()
        .Field<&MissionsWindow::firstuIMissionTemplate>()
        .Field<&MissionsWindow::uIMissionParent>()
        .Field<&MissionsWindow::panel>()
        .Field<&MissionsWindow::nothingLeft>()
        .Field<&MissionsWindow::tutorialOpenFirstMission>()
        .Field<&MissionsWindow::tutorialStartNextMission>()
        .Method("ShowGameplayWindow", &MissionsWindow::ShowGameplayWindow)
        .Method("ActivateMission", &MissionsWindow::ActivateMission)
        .Method("ShowFirstMissionTutorial", &MissionsWindow::ShowFirstMissionTutorial)
        .Method("HideFirstMissionTutorial", &MissionsWindow::HideFirstMissionTutorial)
        .Method("ShowStartNextMissionTutorial", &MissionsWindow::ShowStartNextMissionTutorial)
        .Method("HideStartNextMissionTutorial", &MissionsWindow::HideStartNextMissionTutorial);
}

void MissionsWindow::OnWillShow() {
    StandardWindow::OnWillShow();
    if (!ShowedFirstMissionTutorialStep2) ShowFirstMissionTutorial();
    // The hand shows how to start a mission. It isn't needed while a mission is running.
    if (MissionController::IsMissionInitialized) HideStartNextMissionTutorial();
    SetActive(panel, !isBelowOffer);
    UpdateView();
    // Scroll to the top, because the player can start only the first mission of the list.
    if (auto list = Owner().FindBelow<ScrollArea>(true)) list->SetPosition({});
}

void MissionsWindow::OnWillHide() {
    isFromMenu = false;
    StandardWindow::OnWillHide();
}

void MissionsWindow::ShowFromMenu() {
    isFromMenu = true;
    Show();
}

void MissionsWindow::ShowBelow(Veltrane::UI::Window& offer) {
    isBelowOffer = true;
    SetActive(panel, false);
    offerHides = Core::UI->WindowWillHide().Add(this, [this, &offer](Veltrane::UI::IWindow& window) {
        if (&window != &offer || !std::exchange(isBelowOffer, false)) return;
        ShowGameplayWindow();
    });
}

void MissionsWindow::ShowGameplayWindow() {
    auto menu = isFromMenu ? FindWindow<MainMenuWindow>() : nullptr;
    if (menu) return menu->Show();
    if (auto game = FindWindow<GameplayWindow>()) game->Show();
}

// Hands that point at missions, for tutorials

void MissionsWindow::ShowFirstMissionTutorial() {
    if (MissionController::IsMissionInitialized || MissionController::AnyMissionWasActivated) {
        HideFirstMissionTutorial();
    } else {
        SetActive(tutorialOpenFirstMission, true);
    }
}

void MissionsWindow::HideFirstMissionTutorial() {
    SetActive(tutorialOpenFirstMission, false);
    ShowedFirstMissionTutorialStep2 = true;
}

void MissionsWindow::ShowStartNextMissionTutorial() {
    SetActive(tutorialStartNextMission, !MissionController::IsMissionInitialized);
}

void MissionsWindow::HideStartNextMissionTutorial() { SetActive(tutorialStartNextMission, false); }

// The list's entries

void MissionsWindow::UpdateView() {
    for (auto& mission : std::exchange(missions, {})) {
        if (!mission) continue;
        // Destroy() takes effect at the end of the frame. Until then, an active entry would take up room.
        mission->Owner().SetActive(false);
        mission->Owner().Destroy();
    }
    auto controller = MissionController::Ins->Get();
    if (!controller) return;
    int32_t index = 0;
    for (auto details : controller->GetAvailableMissions()) {
        auto isFirst = index == 0;
        auto entry = CopyEntry(isFirst ? firstuIMissionTemplate : uIMissionTemplate, uIMissionParent.Get());
        missions.emplace_back(entry);
        entry->Owner().SetActive(true);
        entry->SetMissionDetails(details, index++, !isFirst, isFirst);
        auto effect = isFirst ? entry->Find<Veltrane::Effects::Effect>() : nullptr;
        if (effect) effect->Play();
    }
    SetActive(nothingLeft, missions.empty());
}

void MissionsWindow::ActivateMission(int32_t missionID) {
    HideFirstMissionTutorial();
    HideStartNextMissionTutorial();
    if (auto menu = FindWindow<MainMenuWindow>()) menu->HideFirstMissionTutorial();
    if (auto controller = MissionController::Ins->Get()) controller->ActivateMission(missionID);
    UpdateView();
    PlaySound("mission_taken");
    ShowLater(FindWindow<GameplayWindow>(), 1);
}

void RegisterMissionsWindow(TypeRegistry& types) {
    AddComponent<MissionsWindow, Veltrane::UI::StandardWindow>(types, "Game.MissionsWindow");
}

}  // namespace Game
