#pragma once

#include "game/base/Static.h"
#include "game/world/controls/ClearSight.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Camera;
class CameraRig;
}  // namespace platform

namespace Game {

/// Knows through which camera one sees the game.
class CameraManager : public Component {
public:
    static void Describe(TypeBuilder<CameraManager>& type);

    static inline Static<WeakRef<CameraManager>> Ins;
    static inline StaticEvent<Camera*> OnActiveCamera;  ///< once a second

    Ref<Camera> playerCamera, vehicleCamera;
    Ref<CameraRig> missionCompletedCamera;
    float interval = 1;  ///< seconds until others hear of the camera again

    Camera* GetActiveCamera() const;
    /// An offset of zero keeps the scene's.
    void EnableMissionCompletedAnimatedCamera(SceneObject* cameraTarget, float duration,
                                              const Vector3& offset = {});

    void OnCreate() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDisable() override { sight.End(); }

private:
    void HideMissionCompletedCamera();

    ClearSight sight;  ///< of who is on foot
};

}  // namespace Game
