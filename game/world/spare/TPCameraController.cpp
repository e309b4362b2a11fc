/*
 * Steers an orbiting camera with the mouse. All changes go through Turn, which keeps the height as
 * a share and passes angle and height in metres to the orbit stage of the rig. OnFrame reads the
 * present angle back from that stage, so the angle has no second copy here.
 */
#include "game/world/spare/TPCameraController.h"

#include "game/base/IBuildingMenu.h"
#include "game/base/Smoothing.h"
#include "game/world/companions/EmoteWheel.h"
#include "game/world/companions/PlayerInventoryModule.h"
#include "game/world/people/Player.h"
#include "platform/cameras/CameraRig.h"
#include "platform/cameras/CameraStages.h"
#include "platform/core/TypeSource.h"
#include "platform/input/Input.h"

namespace Game {

void TPCameraController::Describe(TypeBuilder<TPCameraController>& type) {
    type.Field<&TPCameraController::localPlayer>()
        .Field<&TPCameraController::mouseSensitivity>()
        .Method("LockCursor", &TPCameraController::LockCursor)
        .Method("ResetAxis", &TPCameraController::ResetAxis);
}

void TPCameraController::OnCreate() {
    freeLookCamera = Ref(Find<CameraRig>());
    Turn(0, height);
}

void TPCameraController::LockCursor(bool) { Input::Current().holdsMouse = false; }

void TPCameraController::ResetAxis() { Turn(0, 0.5f); }

void TPCameraController::Turn(float degrees, float share) {
    constexpr float Lowest = 0.3f, Highest = 5;  // metres
    // The share is stored even if there is no orbit to apply it to. A share of 0.5 puts the camera
    // at 2.65 m.
    height = Share(share);
    auto rig = freeLookCamera->Get();
    auto orbit = rig ? rig->Stage<OrbitStage>() : nullptr;
    if (!orbit) return;
    orbit->angle = degrees;
    orbit->height = Mix(Lowest, Highest, height);
}

void TPCameraController::OnFrame() {
    // Takes the player only while localPlayer is unset, so a player set in the scene has priority.
    if (auto player = Player::Instance->Get(); player && !localPlayer) localPlayer = &player->Owner();
    auto rig = freeLookCamera->Get();
    auto orbit = rig ? rig->Stage<OrbitStage>() : nullptr;
    if (!orbit || !(rig->lookAt || rig->target)) return;
    auto menu = IBuildingMenu::Instance->Get();
    // While a menu or wheel is open, the mouse serves that and the camera stands still.
    auto isBusy = (menu && menu->Active()) || PlayerInventoryModule::inMenu ||
                  PlayerInventoryModule::inWeaponWheel || EmoteWheel::isEmoteWheelActive;
    if (isBusy) return;
    auto moved = Input::Current().MouseMoved();
    if (moved == Vector2()) return;
    // At a sensitivity of 2, 10 pixels sideways turn by 20 degrees, and 10 pixels along y change
    // the height share by 0.2.
    Turn(orbit->angle + moved.x * mouseSensitivity, height - moved.y * mouseSensitivity / 100);
}

void RegisterTPCameraController(TypeRegistry& types) {
    AddComponent<TPCameraController>(types, "Game.TPCameraController");
}

}  // namespace Game
