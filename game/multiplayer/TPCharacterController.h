#pragma once

#include "game/base/Static.h"
#include "platform/network/Networked.h"

namespace platform {
class Animator;
class Camera;
class Walker;
}  // namespace platform

namespace Game {

/// Walks the local player by the stick on the screen or W A S D, in the direction in which the camera looks;
/// in a shared game everybody sees him do it. The game itself is played by KeyboardControls.
class TPCharacterController : public Networked {
public:
    static void Describe(TypeBuilder<TPCharacterController>& type);

    static inline Static<WeakRef<TPCharacterController>> Local;  ///< this program's own

    Ref<SceneObject> lookAt;
    Vector3 inputDirection;

    bool IsLocalPlayer() const;
    void OnCreate() override;
    void OnFrame() override;

private:
    void TakeCamera();
    void Walk(float seconds);
    void ShowWalking(float seconds);

    WeakRef<Walker> controller;
    WeakRef<Camera> camera;
    WeakRef<Animator> animator;
    float falling = 0;      ///< m/s
    Vector3 seenAt;         ///< in the last frame
    float shownSpeed = -1;  ///< m/s; below 0 before the first frame
};

}  // namespace Game
