#include "game/shell/windows/PhoneHUD.h"

#include "game/base/FindWindow.h"
#include "game/base/Show.h"
#include "game/base/Vibrate.h"
#include "game/missions/MissionController.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/windows/DrawOver.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/audio/ICoreAudioSource.h"

namespace Game {

void PhoneHUD::Describe(TypeBuilder<PhoneHUD>& type) {
    type.Field<&PhoneHUD::tutorialHand>()
        .Field<&PhoneHUD::phone>()
        .Field<&PhoneHUD::missionTitle>()
        .Field<&PhoneHUD::callerFace>()
        .Method("ReceivedCall", &PhoneHUD::ReceivedCall)
        .Method("RingSofter", &PhoneHUD::RingSofter)
        .Method("StopRingingAudio", &PhoneHUD::StopRingingAudio);
}

void PhoneHUD::ReceivedCall() {
    if (IsHidden()) return;  // the call was already answered
    if (auto missions = MissionController::Ins->Get()) missions->ShowHideMission();
    StopRingingAudio();
    SetActive(tutorialHand, false);
    HideWithoutTransition();
}

void PhoneHUD::Ring() {
    StopRingingAudio();
    if (Core::Audio) ringing = Core::Audio->Play("cellphone_ring");
    if (hasRungLong) return RingSofter();
    constexpr float UntilEverybodyHeard = 10;  // seconds after which the phone rings more quietly
    CallLater("RingSofter", UntilEverybodyHeard);
}

void PhoneHUD::RingSofter() {
    constexpr float Soft = 0.3f;
    hasRungLong = true;
    if (ringing) ringing->SetVolume(Soft);
}

void PhoneHUD::StopRingingAudio() {
    CancelCalls("RingSofter");
    if (auto sound = std::exchange(ringing, nullptr)) sound->Stop();
}

void PhoneHUD::ShowCaller() {
    auto missions = MissionController::Ins->Get();
    auto details = missions ? missions->GetCurrentMissionDetails() : nullptr;
    if (!details) return;
    ShowTranslation(missionTitle, details->tittleTextKey);
    ShowPicture(callerFace, details->iconSprite);
}

/// Shows the phone and lets it ring, or hides and silences it. A hidden phone must not ring, because the
/// player couldn't answer it.
void PhoneHUD::LetBeSeen(bool isSeen) {
    SetActive(phone, isSeen);
    isSeen ? Ring() : StopRingingAudio();
}

/// Hides the phone whenever the GameplayWindow hides, because the phone would lie below the buttons of the
/// window that shows instead. When the GameplayWindow shows again, so does the phone, above it.
void PhoneHUD::Initialize() {
    FreeWindow::Initialize();
    windowHides = Core::UI->WindowWillHide().Add(this, [this](Veltrane::UI::IWindow& window) {
        if (dynamic_cast<GameplayWindow*>(&window)) LetBeSeen(false);
    });
    windowShows = Core::UI->WindowWillShow().Add(this, [this](Veltrane::UI::IWindow& window) {
        auto game = dynamic_cast<GameplayWindow*>(&window);
        if (!game || IsHidden()) return;
        LetBeSeen(true);
        DrawOver(*this, game);
    });
}

void PhoneHUD::OnWillShow() {
    FreeWindow::OnWillShow();
    DrawOver(*this, FindWindow<GameplayWindow>());
    ShowCaller();
    Vibrate();
    hasRungLong = false;
    LetBeSeen(true);
    SetActive(tutorialHand, !TutorialHandShowd);
    auto place = tutorialHand ? tutorialHand->Find<Rectangle>() : nullptr;
    if (place) tutorialHand->SetLocalEuler({0, 0, place->IsMirrored() ? 90.0f : -90.0f});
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
