#pragma once

#include "game/base/Static.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Camera;
class Walker;
}  // namespace platform

namespace Game {

/// Walks the local player by W A S D, in the direction in which the camera looks. The game itself is played
/// by KeyboardControls.
class TPCharacterController : public Component {
public:
    static void Describe(TypeBuilder<TPCharacterController>& type);

    Ref<SceneObject> lookAt;
    Vector3 inputDirection;

    void OnFrame() override;

private:
    bool IsLocalPlayer() const;
    void TakeCamera();

    WeakRef<Walker> controller;
    WeakRef<Camera> camera;
};

}  // namespace Game
