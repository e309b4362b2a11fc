#pragma once

#include <memory>
#include <vector>

#include "platform/cameras/CameraStage.h"
#include "platform/core/Reachable.h"
#include "platform/core/Ref.h"
#include "platform/scene/SceneObject.h"

namespace platform {

class Camera;

/// Moves a camera after everything else has moved in the frame. Its stages decide where the camera is and
/// where it looks:
///
///     { "name": "PlayerFollowCamera",
///       "components": [{ "Platform.CameraRig": {
///           "camera": "/MainCamera", "target": "/Hero/Pivot",
///           "stages": [{ "$type": "Platform.ThirdPersonStage", "distance": 4 },
///                      { "$type": "Platform.KeepClearStage" }] } }] }
///
/// Several rigs may share a camera. The rig with the highest priority moves it; if several have this
/// priority, the one that was enabled last. When another rig takes over, the view glides to it.
class CameraRig : public Component {
public:
    static void Describe(TypeBuilder<CameraRig>& type);

    Ref<Camera> camera;       ///< if null, the camera on the rig's own object
    Ref<SceneObject> target;  ///< the object that the camera follows
    Ref<SceneObject> lookAt;  ///< the object at which the camera looks; if null, the target
    /// The stages, applied in this order. Components on the rig's object that are stages are applied after
    /// them.
    std::vector<std::shared_ptr<CameraStage>> stages;
    int32_t priority = 0;
    float fieldOfView = 60;  ///< degrees
    float glide = 0.4f;      ///< seconds for gliding from another rig's view to this one; 0: the view jumps

    /// Returns the first of `stages` that has this class, or null.
    template <class T>
    T* Stage() const;

    /// Makes the camera jump to its new view, instead of moving there. Call this after putting the target
    /// somewhere else.
    void Cut();

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class CameraRigs;
    /// The camera that this rig moves, or null.
    Camera* Moved() const;
    /// The view that the stages find.
    CameraView Look(float seconds);
};

/// All enabled rigs. App owns this object and updates it.
class CameraRigs : public Reachable<CameraRigs> {
public:
    /// Moves the cameras; called once per frame, after everything else has moved.
    void Update(float seconds);

private:
    friend class CameraRig;
    /// A camera, and the rig that moves it. When another rig takes over, this stores the difference between
    /// the old and the new view. It is added to the new view and fades to 0, so the camera glides.
    struct Lead {
        Ref<Camera> camera;
        Ref<CameraRig> rig;         ///< the rig that moved the camera in the last frame
        CameraRig* next = nullptr;  ///< the rig that moves it in this frame
        Vector3 aside;              ///< the old view's position relative to the new one
        Quaternion turned;          ///< the old view's rotation relative to the new one
        float widened = 0;          ///< the old view's field of view minus the new one; degrees
        float glided = 0;           ///< seconds since the rig took over
    };
    void FindNext();
    void Move(Lead& lead, float seconds);

    std::vector<CameraRig*> rigs;  ///< in the order in which they were enabled
    std::vector<Lead> leads;       ///< one for each camera
};

template <class T>
T* CameraRig::Stage() const {
    for (auto& stage : stages) {
        if (auto found = dynamic_cast<T*>(stage.get())) return found;
    }
    return nullptr;
}

}  // namespace platform
