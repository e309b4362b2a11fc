#include "game/shell/windows/PhoneHUD.h"

#include "game/shell/values/Show.h"
#include "sdk/audio/ICoreAudioSource.h"

namespace Game {

void PhoneHUD::Describe(TypeBuilder<PhoneHUD>& type) {
    type.Field<&PhoneHUD::tutorialHand>().Method("ReceivedCall", &PhoneHUD::ReceivedCall);
}

void PhoneHUD::ReceivedCall() {
    StopRingingAudio();
    SetActive(tutorialHand, false);
    HideWithoutTransition();
}

void PhoneHUD::StopRingingAudio() {
    if (auto sound = std::exchange(ringing, nullptr)) sound->Stop();
}

void PhoneHUD::OnWillShow() { FreeWindow::OnWillShow(); }
void PhoneHUD::OnShown() { FreeWindow::OnShown(); }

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
