#pragma once

#include "game/base/Static.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class CameraRig;
}

namespace Game {

/// Turns the camera around the player with the mouse, or with a finger on the screen. It hides the mouse
/// pointer while no menu is open. Put it on the same object as a CameraRig with an OrbitStage.
class TPCameraController : public Component {
public:
    static void Describe(TypeBuilder<TPCameraController>& type);

    static inline Static<WeakRef<CameraRig>> freeLookCamera;

    Ref<SceneObject> localPlayer;  ///< if null, it is set to the object of Player::Instance
    float mouseSensitivity = 0.9f;

    static void LockCursor(bool isLocked);  ///< always releases the mouse pointer, despite its name
    static void ResetAxis();

    static bool IsBusy();  ///< the player has a menu or a window open, and doesn't walk or look around

    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override { LockCursor(false); }

private:
    /// Moves the camera to an angle around the player, and to a height from 0 (lowest) to 1 (highest).
    static void Turn(float degrees, float share);

    static inline Static<float> height{0.5f};  ///< from 0 (lowest) to 1 (highest)
};

}  // namespace Game
