#include "game/multiplayer/TPCameraController.h"

#include <algorithm>

#include "game/base/IBuildingMenu.h"
#include "game/world/companions/EmoteWheel.h"
#include "game/world/controls/GameInput.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/people/Player.h"
#include "platform/cameras/CameraRig.h"
#include "platform/cameras/CameraStages.h"
#include "platform/core/Clock.h"
#include "platform/core/TypeSource.h"
#include "platform/input/Cursor.h"
#include "platform/input/Input.h"
#include "sdk/core/BackKeyHold.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {

void TPCameraController::Describe(TypeBuilder<TPCameraController>& type) {
    type.Field<&TPCameraController::localPlayer>()
        .Field<&TPCameraController::mouseSensitivity>()
        .Field<&TPCameraController::lowest>()
        .Method("LockCursor", &TPCameraController::LockCursor)
        .Method("ResetAxis", &TPCameraController::ResetAxis);
}

void TPCameraController::OnCreate() {
    freeLookCamera = Ref(Find<CameraRig>());
    Turn(0, height);
}

void TPCameraController::LockCursor(bool) {
    Input::Current().holdsMouse = false;
    Cursor::Current().Free();
}

void TPCameraController::ResetAxis() { Turn(0, 0.5f); }

void TPCameraController::Turn(float degrees, float share) {
    constexpr float Low = 0.3f, High = 5;  // metres above the player's feet, for the shares 0 and 1
    height = std::clamp(share, -1.0f, 1.5f);
    auto rig = freeLookCamera->Get();
    auto orbit = rig ? rig->Stage<OrbitStage>() : nullptr;
    if (!orbit) return;
    orbit->angle = degrees;
    orbit->height = Low + (High - Low) * std::max(*height, 0.0f);
    // Below 0 the camera looks over the player, who leaves the picture at its lower edge.
    auto above = std::max(-*height, 0.0f);
    if (auto look = rig->Stage<LookAtStage>()) look->offset.y = (High - Low) * above * (1 + above);
}

void TPCameraController::Shape(CameraView& view, const CameraRig& rig, float) {
    // Metres above the player's feet. Above this height, the crowns of palms would hide him. So the camera
    // comes closer instead, along its line of sight.
    constexpr float Highest = 5;
    auto ahead = view.rotation * Vector3{0, 0, 1};
    auto excess = rig.target ? view.place.y - rig.target->Position().y - Highest : 0;
    if (excess > 0 && ahead.y < 0) view.place = view.place - ahead * (excess / ahead.y);
    view.place.y = std::max(view.place.y, lowest);
}

bool TPCameraController::IsBusy() {
    auto menu = IBuildingMenu::Instance->Get();
    auto isStopped = Clock::Current().holds.Any();  // for example by an advertisement
    return isStopped || Veltrane::UI::IsGameCovered() || (menu && menu->Active()) ||
           PlayerInventoryModule::inMenu || PlayerInventoryModule::inWeaponWheel ||
           EmoteWheel::isEmoteWheelActive || (Core::UI && Core::UI->GetCurrentFocusedWindow());
}

void TPCameraController::OnFrame() {
    if (auto player = Player::Instance->Get(); player && !localPlayer) localPlayer = &player->Owner();
    auto rig = freeLookCamera->Get();
    auto orbit = rig ? rig->Stage<OrbitStage>() : nullptr;
    if (!orbit || !(rig->lookAt || rig->target)) return;
    auto isBusy = IsBusy();
    Input::Current().holdsMouse = !isBusy;
    if (isBusy) return;
    auto turned = Input::Current().MouseMoved() * mouseSensitivity;
    if (auto input = GameInput::Ins->Get()) {
        constexpr float Quickest = 120;  // degrees per second, when the length of lookDirection is 1
        auto& pulled = input->lookDirection;
        turned = turned + Vector2{pulled.x, -pulled.y} * (Quickest * World().Time().UnscaledDelta());
    }
    if (turned == Vector2()) return;
    Turn(orbit->angle + turned.x, height - turned.y / 100);
}

void RegisterTPCameraController(TypeRegistry& types) {
    AddComponent<TPCameraController>(types, "Game.TPCameraController");
}

}  // namespace Game
