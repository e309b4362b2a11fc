#pragma once

#include "game/base/Static.h"
#include "game/world/controls/ClearSight.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Camera;
class CameraRig;
}  // namespace platform

namespace Game {

/// Knows the camera through which the player sees the game. Another one shows for some seconds what he has
/// achieved: a finished building, a flattened road or a rammed car.
class CameraManager : public Component {
public:
    static void Describe(TypeBuilder<CameraManager>& type);

    static inline Static<WeakRef<CameraManager>> Ins;
    static inline StaticEvent<Camera*> OnActiveCamera;  ///< raised once a second with the active camera

    Ref<Camera> playerCamera, vehicleCamera;
    Ref<CameraRig> missionCompletedCamera;
    float interval = 1;  ///< seconds left until OnActiveCamera is raised again (despite its name)

    Camera* GetActiveCamera() const;
    /// Shows the target for `duration` seconds. If the offset is zero, the camera keeps the offset from the
    /// scene file.
    void EnableMissionCompletedAnimatedCamera(SceneObject* cameraTarget, float duration,
                                              const Vector3& offset = {});

    void OnCreate() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDisable() override { sight.End(); }

private:
    void HideMissionCompletedCamera();

    ClearSight sight;  ///< fades what hides a player on foot; for vehicles, CameraFollow does this
};

}  // namespace Game
