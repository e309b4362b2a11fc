#pragma once

#include "game/base/Static.h"
#include "platform/network/Networked.h"

namespace platform {
class Animator;
class Camera;
class Walker;
}  // namespace platform

namespace Game {

/// A player's character on the island. The local player walks with the stick on the screen or the keys W
/// A S D, relative to the camera. All players' characters are animated as they move. In the city,
/// KeyboardControls moves the player.
class TPCharacterController : public Networked {
public:
    static void Describe(TypeBuilder<TPCharacterController>& type);

    static inline Static<WeakRef<TPCharacterController>> Local;  ///< the local player's character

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
    float falling = 0;      ///< speed of falling, in m/s
    Vector3 seenAt;         ///< position in the last frame
    float shownSpeed = -1;  ///< m/s; below 0 before the first frame
};

}  // namespace Game
