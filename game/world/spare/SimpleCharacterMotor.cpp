/*
 * Moves a first-person walker and, in a second component, turns an object by dragging. The motor
 * claims the mouse and cursor when it is created and frees them when it is destroyed. In each
 * frame it moves first and looks afterwards, so a turn of the body changes the walking direction
 * from the next frame on.
 */
#include "game/world/spare/SimpleCharacterMotor.h"

#include "game/base/Smoothing.h"
#include "game/world/controls/DesktopInput.h"
#include "platform/core/TypeSource.h"
#include "platform/input/Cursor.h"
#include "platform/input/Input.h"
#include "platform/physics/Walker.h"
#include "platform/scene/World.h"

namespace Game {

void DescribeType(TypeBuilder<CursorLockMode>& type) {
    type.Row("None", CursorLockMode::None)
        .Row("Locked", CursorLockMode::Locked)
        .Row("Confined", CursorLockMode::Confined);
}

void SimpleCharacterMotor::Describe(TypeBuilder<SimpleCharacterMotor>& type) {
    using T = SimpleCharacterMotor;
    type.Field<&T::cursorLockMode>()
        .Field<&T::cursorVisible>()
        .Field<&T::walkSpeed>()
        .Field<&T::runSpeed>()
        .Field<&T::gravity>()
        .Field<&T::cameraPivot>()
        .Field<&T::lookSpeed>()
        .Field<&T::invertY>()
        .Field<&T::movementAcceleration>();
}

void SimpleCharacterMotor::OnCreate() {
    controller = Find<Walker>();
    // These settings belong to the shared input and cursor, not to this object. They are applied
    // only here, so OnDestroy has to undo them.
    Input::Current().holdsMouse = cursorLockMode == CursorLockMode::Locked;
    Cursor::Current().staysInWindow = cursorLockMode == CursorLockMode::Confined;
    Cursor::Current().isHidden = !cursorVisible;
}

void SimpleCharacterMotor::OnDestroy() {
    Input::Current().holdsMouse = false;
    Cursor::Current().Free();
}

void SimpleCharacterMotor::OnFrame() {
    auto seconds = World().Time().Delta();
    Translate(seconds);
    Look(seconds);
}

void SimpleCharacterMotor::Translate(float seconds) {
    if (!controller) return;
    // On the ground, the keys replace the whole movement, including the speed gained by falling.
    // In the air, the sideways part stays as it was and only y changes: by -4.9 after half a
    // second with a gravity of 9.8.
    if (controller->IsGrounded()) {
        auto wanted = DesktopInput::Direction();
        speed = Input::Current().IsDown(Key::Shift) ? runSpeed : walkSpeed;
        movement = Owner().Rotation() * Vector3{wanted.x * speed, 0, wanted.y * speed};
    } else {
        movement.y -= gravity * seconds;
    }
    // The real movement follows the wanted one gradually. With an acceleration of 1 and a frame of
    // 0.02 s, it covers 2% of the difference.
    finalMovement = Mix(finalMovement, movement, seconds * movementAcceleration);
    controller->Move(finalMovement * seconds);
}

void SimpleCharacterMotor::Look(float seconds) {
    constexpr float AxisPerPixel = 0.05f;
    auto turned = Input::Current().MouseMoved() * (AxisPerPixel * lookSpeed * seconds);
    // The body takes only the sideways turn and the pivot only the tilt. Translate uses the
    // rotation of the body, so looking up or down doesn't steer the walk off the ground.
    targetRotation = Owner().LocalRotation() * Quaternion::AngleAxis(turned.x, {0, 1, 0});
    Owner().SetLocalRotation(targetRotation);
    if (!cameraPivot) return;
    targetPivotRotation =
        cameraPivot->LocalRotation() * Quaternion::AngleAxis(invertY ? -turned.y : turned.y, {1, 0, 0});
    cameraPivot->SetLocalRotation(targetPivotRotation);
}

void CameraController360::Describe(TypeBuilder<CameraController360>& type) {
    type.Field<&CameraController360::sensitivity>();
}

void CameraController360::OnFrame() {
    auto& input = Input::Current();
    if (!input.IsDown(Key::RightMouse)) return;
    auto mouse = input.MousePosition();
    // The frame of the press only stores the position. Otherwise the view would jump by the
    // distance from the end of the last drag.
    if (!input.WentDown(Key::RightMouse)) {
        auto angles = Owner().Rotation().ToEuler();
        angles.x -= (mouse.y - lastPosition.y) * sensitivity;
        angles.y += (mouse.x - lastPosition.x) * sensitivity;
        Owner().SetRotation(Quaternion::FromEuler(angles));
    }
    lastPosition = {mouse.x, mouse.y, 0};
}

void RegisterSimpleCharacterMotor(TypeRegistry& types) {
    types.Add<CursorLockMode>("Game.CursorLockMode");
    AddComponent<SimpleCharacterMotor>(types, "Game.SimpleCharacterMotor");
    AddComponent<CameraController360>(types, "Game.CameraController360");
}

}  // namespace Game
