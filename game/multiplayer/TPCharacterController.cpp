#include "game/multiplayer/TPCharacterController.h"

#include <algorithm>

#include "game/base/Smoothing.h"
#include "game/multiplayer/TPCameraController.h"
#include "game/world/controls/DesktopInput.h"
#include "game/world/controls/GameInput.h"
#include "game/world/people/Player.h"
#include "game/world/people/VectorExtensionMethods.h"
#include "platform/animation/Animator.h"
#include "platform/cameras/CameraRig.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Walker.h"
#include "platform/render/Camera.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

constexpr float Speed = 6;  // m/s

}  // namespace

void TPCharacterController::Describe(TypeBuilder<TPCharacterController>& type) {
    type.Field<&TPCharacterController::lookAt>();
}

void TPCharacterController::OnCreate() {
    controller = Find<Walker>();
    animator = Find<Animator>();
}

/// True if this program moves the character. In a scene with a Player, this is only the
/// character on the Player's object.
bool TPCharacterController::IsLocalPlayer() const {
    auto player = Player::Instance->Get();
    return IsMine() && (!player || &player->Owner() == &Owner());
}

void TPCharacterController::TakeCamera() {
    Local = this;
    camera = World().FindAny<Camera>();
    auto rig = TPCameraController::freeLookCamera->Get();
    if (!rig) return;
    rig->target = &Owner();
    rig->lookAt = lookAt;
    rig->Cut();
}

void TPCharacterController::OnFrame() {
    auto seconds = World().Time().Delta();
    if (seconds <= 0) return;
    if (IsLocalPlayer()) Walk(seconds);
    if (animator) ShowWalking(seconds);
}

void TPCharacterController::Walk(float seconds) {
    // `Least` is a share of the stick's full way: the character doesn't walk if the stick is moved less.
    // `Gravity` is in m/s². `OnGround` and `Fastest` are speeds of falling in m/s. The character moves down
    // even on the ground, because Walker::Move() only then checks whether he stands on something.
    constexpr float Least = 0.1f, Gravity = 15, OnGround = 2, Fastest = 50;
    if (Local->Get() != this) TakeCamera();
    auto input = GameInput::Ins->Get();
    auto wanted = input ? input->moveDirection : DesktopInput::Letters();
    if (TPCameraController::IsBusy()) wanted = {};
    inputDirection = VectorExtensionMethods::Direction({wanted.x, 0, wanted.y});
    if (!controller) return;
    falling = controller->IsGrounded() ? OnGround : std::min(falling + Gravity * seconds, Fastest);
    Vector3 way{0, -falling * seconds, 0};
    if (inputDirection.Length() >= Least) {
        auto yaw = std::atan2(inputDirection.x, inputDirection.z) / DegreesToRadians;
        if (camera) yaw += camera->Owner().Rotation().ToEuler().y;
        Owner().SetRotation(Quaternion::FromEuler({0, yaw, 0}));
        way = way + Owner().Rotation() * Vector3{0, 0, Speed * seconds};
    }
    controller->Move(way);
}

/// Animates the character by its change of position, which also works for those that other programs move.
void TPCharacterController::ShowWalking(float seconds) {
    // `Quickness` tells how fast the shown speed follows the real one, per second. `FallsFrom` is in m/s: a
    // character who sinks faster is falling. Walking down stairs is slower.
    constexpr float Quickness = 10, FallsFrom = 6;
    auto place = Owner().Position();
    auto moved = shownSpeed < 0 ? Vector3() : place - seenAt;
    seenAt = place;
    auto isFalling = -moved.y > FallsFrom * seconds;
    moved.y = 0;
    shownSpeed =
        Mix(std::max(shownSpeed, 0.0f), std::min(moved.Length() / seconds, Speed), Quickness * seconds);
    animator->Set("Speed", shownSpeed);
    animator->Set("MotionSpeed", 1);
    animator->Set("Grounded", !isFalling);
    animator->Set("FreeFall", isFalling);
}

void RegisterTPCharacterController(TypeRegistry& types) {
    AddComponent<TPCharacterController, Networked>(types, "Game.TPCharacterController");
}

}  // namespace Game
