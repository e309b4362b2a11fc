#pragma once

#include "game/base/Static.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class CameraRig;
}

namespace Game {

/// Looks around somebody with the mouse, or by a finger's pull. It holds the mouse unless
/// that is needed for something else. It sits beside a CameraRig that circles, see OrbitStage.
class TPCameraController : public Component {
public:
    static void Describe(TypeBuilder<TPCameraController>& type);

    static inline Static<WeakRef<CameraRig>> freeLookCamera;

    Ref<SceneObject> localPlayer;  ///< none: the game's player
    float mouseSensitivity = 0.9f;

    static void LockCursor(bool isLocked);  ///< frees it, whatever is asked for
    static void ResetAxis();

    static bool IsBusy();  ///< the player has a menu or a window open, and doesn't walk or look around

    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override { LockCursor(false); }

private:
    static void Turn(float degrees, float share);  ///< around, and up from the ground

    static inline Static<float> height{0.5f};  ///< share of the way up
};

}  // namespace Game
