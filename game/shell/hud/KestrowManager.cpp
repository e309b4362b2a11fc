#include "game/shell/hud/KestrowManager.h"

#include "game/base/FindWindow.h"
#include "game/base/Show.h"
#include "game/missions/MissionController.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/hud/IndicatorHintArrow.h"
#include "game/shell/stores/CharactersWindow.h"
#include "game/world/controls/ButtonVehicle.h"
#include "game/world/controls/GameInput.h"
#include "game/world/controls/UIVirtualJoystick.h"
#include "game/world/people/CharactersController.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/core/Clock.h"

namespace Game {

namespace {

/// Sets which buttons of the GameplayWindow may show.
void Allow(bool missions, bool handcuff, bool others) {
    auto window = FindWindow<GameplayWindow>();
    if (!window) return;
    window->allowShowMissionsButton = missions;
    window->allowHandcuffButton = handcuff;
    window->allowShowGarageButton = window->allowShowGetOUTButton = window->allowMeleeBeatButton =
        window->allowWeaponButton = others;
}
void AllowAll() {
    Allow(true, true, true);
    ButtonVehicle::forceHideGetInButton = false;
}
void AllowNothing() { Allow(false, false, false); }

bool IsCharacterMissing() {
    return FindWindow<ChooseCharacterWindow>() && ChooseCharacterWindow::IsFirstShow;
}

void PlacePlayer(const Vector3& position) {
    if (auto characters = CharactersController::Ins->Get()) {
        characters->SetPlayerPosAndRot(position);
    } else if (auto player = Player::Instance->Get()) {
        player->Teleport(position);
    }
}

}  // namespace

void KestrowManager::Describe(TypeBuilder<KestrowManager>& type) {
    type.Field<&KestrowManager::handcuffTarget>()
        .Field<&KestrowManager::tutorialFirstDriveCar>()
        .Field<&KestrowManager::tutorialFirstDriveContainer>()
        .Field<&KestrowManager::playerFirstTutorialPosition>()
        .Field<&KestrowManager::tutorialUseJoystick>()
        .Field<&KestrowManager::tutorialMissionButton>()
        .Field<&KestrowManager::tutorialHandcuffButton>()
        .Field<&KestrowManager::joystick>()
        .Method("ShowTutorial", &KestrowManager::ShowTutorial)
        .Method("HideTutorial", &KestrowManager::HideTutorial)
        .Method("ShowTutorialDelay", &KestrowManager::ShowTutorialDelay)
        .Method("ShowTutorialHandcuffButton", &KestrowManager::ShowTutorialHandcuffButton)
        .Method("HideTutorialHandcuffButton", &KestrowManager::HideTutorialHandcuffButton)
        .Method("FirstDriveCarGetOutStage", &KestrowManager::FirstDriveCarGetOutStage)
        .Method("EndFirstDrive", &KestrowManager::EndFirstDrive);
}

bool KestrowManager::IsTutorialActive() { return *Instance && TutorialState.Get() != None; }

void KestrowManager::OnCreate() {
    Instance = this;
    GameInput::OnGetOutButtonStateChanged.Add(this, [this](bool) { EndFirstDrive(); });
    ChooseCharacterWindow::OnCharacterSelected.Add(this, [this](int32_t) { characterSelected = true; });
    MissionController::OnMissionActivatedEvent.Add(this, [this](int32_t) { HideTutorial(MissionButton); });
}

void KestrowManager::OnStart() {
    SetActive(tutorialFirstDriveCar, false);
    SetActive(tutorialFirstDriveContainer, false);
    auto state = TutorialState.Get();
    if (state == FirstDrive) ShowTutorial(FirstDrive);
    // After loading, the phone rings for the first time only while no tutorial runs. So end these steps
    // instead of resuming them.
    if (state == MissionButton || state == HandcuffButton) HideTutorial(state);
}

void KestrowManager::EndFirstDrive() {
    if (TutorialState.Get() != FirstDrive) return;
    IndicatorHintArrow::forceShow = false;
    HideTutorial(FirstDrive);
    ShowTutorial(UseJoystick);
}

void KestrowManager::HideHints() {
    if (auto window = FindWindow<GameplayWindow>())
        window->HideTutorialGirlPrompt();  // for example the hint to get out of the car
    SetAllActive(tutorialUseJoystick, false);
    SetAllActive(tutorialMissionButton, false);
    SetAllActive(tutorialHandcuffButton, false);
}

void KestrowManager::ShowTutorial(const std::string& state) {
    StopRoutine(showing);
    TutorialState = state;
    HideHints();
    if (state == FirstDrive) {
        showing = StartRoutine(BeginFirstDrive(*this));
    } else if (state == UseJoystick) {
        showing = StartRoutine(TeachJoystick(*this));
    } else if (state == MissionButton && !MissionController::AnyMissionWasActivated) {
        SetAllActive(tutorialMissionButton, true);
        Allow(true, false, false);
        ButtonVehicle::forceHideGetInButton = true;
    } else if (state == HandcuffButton) {
        SetAllActive(tutorialHandcuffButton, CanShowTutorialHandcuffButton());
        // Allow the other buttons only during a mission, which may need them.
        Allow(true, true, MissionController::IsMissionInitialized);
    } else if (state == None) {
        AllowAll();
    }
}

/// Puts the player into a car. The tutorial begins with a drive.
Routine KestrowManager::BeginFirstDrive(KestrowManager& self) {
    auto car = self.tutorialFirstDriveCar;
    SetActive(self.tutorialFirstDriveContainer, true);
    if (car) {
        car->Owner().SetActive(true);
        car->Owner().SetParent(nullptr);
    }
    if (auto place = self.playerFirstTutorialPosition) PlacePlayer(place->Position());
    co_yield Seconds(0.5f);
    if (IsCharacterMissing()) co_yield Until([&self] { return self.characterSelected; });
    IndicatorHintArrow::forceShow = true;
    AllowNothing();
    co_yield Seconds(0.2f);
    auto player = Player::Instance->Get();
    if (player && player->playerInteraction) player->playerInteraction->GetInVehicle(car.Get());
}

Routine KestrowManager::TeachJoystick(KestrowManager& self) {
    SetAllActive(self.tutorialUseJoystick, true);
    AllowNothing();
    ButtonVehicle::forceHideGetInButton = true;
    co_yield Until([&self] {  // the joystick appears a moment after the player has got out
        return !PlayerInteraction::PlayerInVehicle() && (!self.joystick || self.joystick->IsActive());
    });
    if (self.joystick) self.joystick->ShowJoystickAnimation();
}

void KestrowManager::HideTutorial(const std::string& state) {
    if (TutorialState.Get() == state) {
        StopRoutine(showing);  // or it would continue the step that has ended
        TutorialState = None;
        HideHints();
        if (state == UseJoystick) {
            ShowTutorialDelay(MissionButton, 3);
            if (joystick) joystick->HideJoystickAnimation();
        }
        if (state == FirstDrive) SetActive(tutorialFirstDriveContainer, false);
    }
    AllowAll();
}

void KestrowManager::ShowTutorialDelay(const std::string& state, float delay) {
    StartRoutine(ShowLater(*this, state, delay));
}

Routine KestrowManager::ShowLater(KestrowManager& self, std::string state, float delay) {
    co_yield Seconds(delay);
    self.ShowTutorial(state);
}

void KestrowManager::FirstDriveCarGetOutStage() {
    IndicatorHintArrow::forceShow = false;
    if (auto window = FindWindow<GameplayWindow>()) window->allowShowGetOUTButton = true;
}

void KestrowManager::ShowTutorialHandcuffButton(const Ref<SceneObject>& target) {
    handcuffTarget = target;
    ShowTutorial(HandcuffButton);
}

void KestrowManager::HideTutorialHandcuffButton() {
    handcuffTarget = nullptr;
    HideTutorial(HandcuffButton);
}

bool KestrowManager::CanShowTutorialHandcuffButton() const {
    constexpr float Reach = 2.5f;  // metres from the player to the suspect
    auto player = Player::Instance->Get();
    return handcuffTarget && handcuffTarget->IsActive() && player &&
           (handcuffTarget->Position() - player->Owner().Position()).Length() < Reach;
}

void KestrowManager::OnFrame() {
    interval -= Clock::Current().Delta();
    if (interval > 0) return;
    interval = 0.5f;
    showTutorialHandcuffButton = CanShowTutorialHandcuffButton();
    SetAllActive(tutorialHandcuffButton, showTutorialHandcuffButton);
}

/// Resets what would otherwise still hold in the next scene.
void KestrowManager::OnDestroy() {
    ButtonVehicle::forceHideGetInButton = false;
    showTutorialHandcuffButton = false;
    IndicatorHintArrow::forceShow = false;
}

void RegisterKestrowManager(TypeRegistry& types) {
    AddComponent<KestrowManager>(types, "Game.KestrowManager");
}

}  // namespace Game
