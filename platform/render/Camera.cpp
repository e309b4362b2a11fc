#include "platform/render/Camera.h"

#include "platform/render/Scenery.h"
#include "platform/scene/SceneObject.h"

namespace platform {

void Camera::Describe(TypeBuilder<Camera>& type) {
    type.Field("fieldOfView", &Camera::fieldOfView)
        .Field("nearest", &Camera::nearest)
        .Field("farthest", &Camera::farthest)
        .Field("background", &Camera::background);
}

Matrix4 Camera::FromWorld(float aspect) const {
    auto pose = Matrix4::FromPose(Owner().Position(), Owner().Rotation(), {1, 1, 1});
    return Matrix4::Perspective(fieldOfView, aspect, nearest, farthest) * pose.Inverse();
}

void Camera::OnEnable() {
    scenery = &Scenery::Current();
    scenery->cameras.push_back(this);
}

void Camera::OnDisable() { std::erase(scenery->cameras, this); }

}  // namespace platform
