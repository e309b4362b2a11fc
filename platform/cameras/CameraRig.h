#pragma once

#include <memory>
#include <vector>

#include "platform/cameras/CameraStage.h"
#include "platform/core/Reachable.h"
#include "platform/core/Ref.h"
#include "platform/scene/SceneObject.h"

namespace platform {

class Camera;

/// Moves a camera by what its stages find, after everything else has moved in the frame:
///
///     { "name": "PlayerFollowCamera",
///       "components": [{ "Platform.CameraRig": {
///           "camera": "/MainCamera", "target": "/Hero/Pivot",
///           "stages": [{ "$type": "Platform.ThirdPersonStage", "distance": 4 },
///                      { "$type": "Platform.KeepClearStage" }] } }] }
///
/// Several rigs may share a camera. The one with the highest priority moves it, among equals the one that was
/// enabled last, and the view glides from one to the next.
class CameraRig : public Component {
public:
    static void Describe(TypeBuilder<CameraRig>& type);

    Ref<Camera> camera;       ///< none: the one on its own object
    Ref<SceneObject> target;  ///< whom it follows
    Ref<SceneObject> lookAt;  ///< none: the target
    /// Then come the components beside the rig that are stages.
    std::vector<std::shared_ptr<CameraStage>> stages;
    int32_t priority = 0;
    float fieldOfView = 60;  ///< degrees
    float glide = 0.4f;      ///< seconds from another rig's view to this one; 0: a cut

    template <class T>
    T* Stage() const;  ///< the first of this class; none without one

    void Cut();  ///< for a target that has been put elsewhere: no way there is shown

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class CameraRigs;
    Camera* Moved() const;
    CameraView Look(float seconds);
};

/// All rigs that are enabled.
class CameraRigs : public Reachable<CameraRigs> {
public:
    void Update(float seconds);                             ///< once per frame, when all else has moved
    CameraRig* Following(const SceneObject& target) const;  ///< the one that leads; none without one

private:
    friend class CameraRig;
    struct Lead {
        Ref<Camera> camera;
        Ref<CameraRig> rig;         ///< that moved it in the last frame
        CameraRig* next = nullptr;  ///< that moves it in this one
        Vector3 aside;              ///< from the rig's view to where the last one left off
        Quaternion turned;
        float widened = 0;
        float glided = 0;  ///< seconds since then
    };
    void FindNext();
    void Move(Lead& lead, float seconds);

    std::vector<CameraRig*> rigs;  ///< in the order of their enabling
    std::vector<Lead> leads;
};

template <class T>
T* CameraRig::Stage() const {
    for (auto& stage : stages) {
        if (auto found = dynamic_cast<T*>(stage.get())) return found;
    }
    return nullptr;
}

}  // namespace platform
