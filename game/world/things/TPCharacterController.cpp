/*
 * Each frame, the local player's object turns to the pressed direction, relative to the camera,
 * and then walks straight ahead. The Walker and the camera are looked up on the first such frame,
 * not at creation.
 */
#include "game/world/things/TPCharacterController.h"

#include "game/world/controls/DesktopInput.h"
#include "game/world/people/Player.h"
#include "game/world/people/VectorExtensionMethods.h"
#include "game/world/spare/TPCameraController.h"
#include "platform/cameras/CameraRig.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Walker.h"
#include "platform/render/Camera.h"
#include "platform/scene/World.h"

namespace Game {

void TPCharacterController::Describe(TypeBuilder<TPCharacterController>& type) {
    type.Field<&TPCharacterController::lookAt>();
}

/// In a scene without a player whoever carries it is the one.
bool TPCharacterController::IsLocalPlayer() const {
    auto player = Player::Instance->Get();
    return !player || &player->Owner() == &Owner();
}

void TPCharacterController::TakeCamera() {
    controller = Find<Walker>();
    camera = World().FindAny<Camera>();
    auto rig = TPCameraController::freeLookCamera->Get();
    if (!rig) return;
    rig->target = &Owner();
    rig->lookAt = lookAt;
}

void TPCharacterController::OnFrame() {
    constexpr float Least = 0.1f, Speed = 6;
    if (!IsLocalPlayer()) return;
    // Without a Walker, this search is repeated every frame.
    if (!controller) TakeCamera();
    auto wanted = DesktopInput::Letters();
    inputDirection = VectorExtensionMethods::Direction({wanted.x, 0, wanted.y});
    // Without input the object keeps its last rotation, because atan2 of a zero direction would
    // turn it to the camera's yaw.
    if (inputDirection.Length() < Least || !controller) return;
    // Yaw is in degrees, 0 along z: x = 1, z = 0 gives 90, and a camera yaw of 30 makes it 120.
    auto yaw = std::atan2(inputDirection.x, inputDirection.z) / DegreesToRadians;
    if (camera) yaw += camera->Owner().Rotation().ToEuler().y;
    Owner().SetRotation(Quaternion::FromEuler({0, yaw, 0}));
    // Uses the rotation set just above, so the order matters.
    controller->Move(Owner().Rotation() * Vector3{0, 0, Speed * World().Time().Delta()});
}

void RegisterTPCharacterController(TypeRegistry& types) {
    AddComponent<TPCharacterController>(types, "Game.TPCharacterController");
}

}  // namespace Game
