#include "game/shell/windows/PhoneHUD.h"

#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/missions/MissionController.h"
#include "game/shell/values/FindWindow.h"
#include "game/shell/values/Show.h"
#include "game/shell/values/Vibrate.h"
#include "game/shell/windows/DrawOver.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/audio/ICoreAudioSource.h"

namespace Game {

void PhoneHUD::Describe(TypeBuilder<PhoneHUD>& type) {
    type.Field<&PhoneHUD::tutorialHand>()
        .Field<&PhoneHUD::missionTitle>()
        .Field<&PhoneHUD::callerFace>()
        .Method("ReceivedCall", &PhoneHUD::ReceivedCall);
}

void PhoneHUD::ReceivedCall() {
    if (IsHidden()) return;  // answered already
    if (auto missions = MissionController::Ins->Get()) missions->ShowHideMission();
    StopRingingAudio();
    SetActive(tutorialHand, false);
    HideWithoutTransition();
}

void PhoneHUD::StopRingingAudio() {
    if (auto sound = std::exchange(ringing, nullptr)) sound->Stop();
}

void PhoneHUD::ShowCaller() {
    auto missions = MissionController::Ins->Get();
    auto details = missions ? missions->GetCurrentMissionDetails() : nullptr;
    if (!details) return;
    ShowTranslation(missionTitle, details->tittleTextKey);
    ShowPicture(callerFace, details->iconSprite);
}

/// The player may have looked at something else meanwhile: the controls of the game come back above the
/// phone.
void PhoneHUD::Initialize() {
    FreeWindow::Initialize();
    windowShows = Core::UI->WindowWillShow().Add([this](Veltrane::UI::IWindow& window) {
        auto game = dynamic_cast<GameplayWindow*>(&window);
        if (game && !IsHidden()) DrawOver(*this, game);
    });
}

void PhoneHUD::OnWillShow() {
    FreeWindow::OnWillShow();
    DrawOver(*this, FindWindow<GameplayWindow>());
    ShowCaller();
    Vibrate();
    StopRingingAudio();
    if (Core::Audio) ringing = Core::Audio->Play("cellphone_ring");
    SetActive(tutorialHand, !TutorialHandShowd);
    TutorialHandShowd = true;
}

void PhoneHUD::OnShown() {
    FreeWindow::OnShown();
    DrawOver(*this, FindWindow<GameplayWindow>());
}

void PhoneHUD::OnWillHide() {
    SetActive(tutorialHand, false);
    FreeWindow::OnWillHide();
}

void PhoneHUD::OnDisable() {
    StopRingingAudio();
    FreeWindow::OnDisable();
}

void RegisterPhoneHUD(TypeRegistry& types) {
    AddComponent<PhoneHUD, Veltrane::UI::FreeWindow>(types, "Game.PhoneHUD");
}

}  // namespace Game
