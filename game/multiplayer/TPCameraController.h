#pragma once

#include <limits>

#include "game/base/Static.h"
#include "platform/cameras/CameraStage.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class CameraRig;
}

namespace Game {

/// Turns the camera around the player with the mouse, or with a finger on the screen. It hides the mouse
/// pointer while no menu is open. Put it on the same object as a CameraRig with an OrbitStage.
class TPCameraController : public Component, public CameraStage {
public:
    static void Describe(TypeBuilder<TPCameraController>& type);

    static inline Static<WeakRef<CameraRig>> freeLookCamera;

    Ref<SceneObject> localPlayer;  ///< if null, it is set to the object of Player::Instance
    float mouseSensitivity = 0.9f;
    /// Metres. The camera doesn't sink below this height, for example the surface of a sea.
    float lowest = std::numeric_limits<float>::lowest();

    static void LockCursor(bool isLocked);  ///< always releases the mouse pointer, despite its name
    static void ResetAxis();

    static bool IsBusy();  ///< a menu, window or page is open, or time is stopped: the player can't walk

    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override { LockCursor(false); }
    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;

private:
    /// Moves the camera to an angle around the player, and to a height from 0 (just above the ground) to 1.5
    /// (looks down most steeply). From 0 to -1 it stays near the ground and looks up more and more steeply.
    static void Turn(float degrees, float share);

    static inline Static<float> height{0.5f};  ///< from -1 to 1.5, see Turn()
};

}  // namespace Game
