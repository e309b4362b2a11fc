#include "game/world/controls/GameInput.h"

#include <algorithm>

#include "game/base/GameState.h"
#include "game/base/LayerMasks.h"
#include "game/base/Remark.h"
#include "game/world/controls/ButtonVehicle.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/controls/UIVirtualTouchZone.h"
#include "game/world/loot/ATMController.h"
#include "game/world/people/Player.h"
#include "game/world/people/VectorExtensionMethods.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "platform/canvas/Canvases.h"
#include "platform/canvas/Graphic.h"
#include "platform/core/TypeSource.h"
#include "platform/device/Screen.h"
#include "platform/render/Camera.h"

namespace Game {

/// Ignores the invisible UIVirtualTouchZone in which the player looks around: it covers the whole view.
bool GameInput::IsCovered(Vector2 pixel) {
    auto touched = Canvases::Current().TouchedAt(pixel);
    if (!touched) return false;
    return touched->OwnColor().alpha > 0 || !touched->Find<UIVirtualTouchZone>();
}

bool GameInput::IsDrag(Vector2 pixels) {
    return pixels.Length() > 0.03f * Screen::Current().Size().y;  // a thumb moves a little while it taps
}

void GameInput::Describe(TypeBuilder<GameInput>& type) {
    using T = GameInput;
    type.Method("BeatButtonDown", &T::BeatButtonDown)
        .Method("BeatButtonUp", &T::BeatButtonUp)
        .Method("ChangeBeatInput", &T::ChangeBeatInput)
        .Method("ChangeSteerValue", &T::ChangeSteerValue)
        .Method("ChangeIsSteeringWheelHold", &T::ChangeIsSteeringWheelHold)
        .Method("ChangeBrakingForceInput", &T::ChangeBrakingForceInput)
        .Method("ChangeGearInput", &T::ChangeGearInput)
        .Method("ChangelWeaponWheelInput", &T::ChangelWeaponWheelInput)
        .Method("ChangeFullScreenLookInput", &T::ChangeFullScreenLookInput)
        .Method("MoveLook", &T::MoveLook)
        .Method("ChangelMoveInput", &T::ChangelMoveInput)
        .Method("ChangelAimInput", &T::ChangelAimInput)
        .Method("ChangeHandcuffInput", &T::ChangeHandcuffInput)
        .Method("ChangeGetOUTInput", &T::ChangeGetOUTInput);
}

void GameInput::OnCreate() {
    Ins = this;
    GameState::OnShowResultsWindowEvent.Add(this, &GameInput::LetGo);
}

void GameInput::LetGo() {
    steerValue = 0;
    gear = 0;
    lookDirection = lookMoved = moveDirection = {};
    isSteeringWheelHold = isBeatButtonHold = aim = weaponWheel = sprint = tryHandcuff = false;
}

void GameInput::ChangelMoveInput(Vector2 value) {
    moveDirection = {std::clamp(value.x, -1.0f, 1.0f), std::clamp(value.y, -1.0f, 1.0f)};
}

void GameInput::ChangelAimInput(bool value) {
    if (value == aim) return;
    (value ? OnStartShootingEvent : OnStopShootingEvent).Raise();
    aim = value;
}

/// `tryHandcuff` is reset as soon as somebody is handcuffed. If it is still set when the player releases the
/// button, nobody was near.
void GameInput::ChangeHandcuffInput(bool value) {
    auto player = Player::Instance->Get();
    auto hands = player ? player->playerInteraction.Get() : nullptr;
    if (!value && tryHandcuff && hands && !hands->isPuttingHandcuff) Remark::Make("nobody_to_handcuff");
    tryHandcuff = value;
    GameState::showTutorialHandcuffButton = false;
}

void GameInput::ChangeGetOUTInput(bool value) {
    GameState::TutorialHandMovingOutVehicleButtonShowed = true;
    auto player = Player::Instance->Get();
    if (player && player->playerInteraction) player->playerInteraction->GetOutVehicle();
    OnGetOutButtonStateChanged.Raise(value);
}

bool GameInput::isMovingInput() const {
    return moveDirection.x * moveDirection.x + moveDirection.y * moveDirection.y >= 1e-10f;
}

void GameInput::OnFrame() {
    for (auto& pointer : Input::Current().Pointers()) Follow(pointer);
}

void GameInput::Follow(const Pointer& pointer) {
    if (pointer.phase == Pointer::Phase::Began && !IsCovered(pointer.position)) tapping = pointer;
    if (!tapping || tapping->id != pointer.id) return;
    if (IsDrag(pointer.position - tapping->position) || pointer.phase == Pointer::Phase::Cancelled) {
        tapping.reset();
    } else if (pointer.phase == Pointer::Phase::Ended) {
        Tap(std::exchange(tapping, std::nullopt)->position);
    }
}

/// Taps the sign of a vehicle or a cash machine at this point.
void GameInput::Tap(Vector2 pixel) {
    constexpr float Reach = 1000;
    auto manager = CameraManager::Ins->Get();
    auto camera = manager ? manager->GetActiveCamera() : nullptr;
    if (!camera) return;
    auto from = camera->ToWorld(pixel, camera->nearest), to = camera->ToWorld(pixel, camera->farthest);
    Ray ray{from, VectorExtensionMethods::Direction(to - from), Reach};
    hits = Physics::Current().CastAll(ray, MaskOf("Vehicles"), Zones::Count);
    for (auto& hit : hits) {
        buttonVehicle = hit.collider->Owner().FindUpward<ButtonVehicle>();
        atmController = hit.collider->Owner().FindUpward<ATMController>();
        if (buttonVehicle) return buttonVehicle->OnClick();
        if (atmController) return atmController->OnClick();
    }
}

void RegisterGameInput(TypeRegistry& types) { AddComponent<GameInput>(types, "Game.GameInput"); }

}  // namespace Game
