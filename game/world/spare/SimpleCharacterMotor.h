#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Walker;
}

namespace Game {

enum class CursorLockMode : int32_t { None = 0, Locked = 1, Confined = 2 };
void DescribeType(TypeBuilder<CursorLockMode>& type);

/// Walks through a scene in first-person view. Keys move, the mouse turns the view, and Shift runs.
class SimpleCharacterMotor : public Component {
public:
    static void Describe(TypeBuilder<SimpleCharacterMotor>& type);

    CursorLockMode cursorLockMode = CursorLockMode::Locked;
    bool cursorVisible = false;
    float walkSpeed = 2, runSpeed = 4;  ///< m/s
    float gravity = 9.8f;
    Ref<SceneObject> cameraPivot;
    float lookSpeed = 45;  ///< degrees per second while the mouse moves by 20 pixels per frame
    bool invertY = true;
    float movementAcceleration = 1;
    WeakRef<Walker> controller;
    Vector3 movement, finalMovement;
    float speed = 0;
    Quaternion targetRotation, targetPivotRotation;

    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void Translate(float seconds);
    void Look(float seconds);
};

/// Turns its object when the mouse is dragged with the right button.
class CameraController360 : public Component {
public:
    static void Describe(TypeBuilder<CameraController360>& type);

    float sensitivity = 0.05f;
    Vector3 lastPosition;

    void OnFrame() override;
};

}  // namespace Game
