#include "platform/render/Camera.h"

#include "platform/core/RangeAttribute.h"
#include "platform/core/TypeRegistry.h"
#include "platform/device/Screen.h"
#include "platform/scene/SceneObject.h"

namespace platform {

void Camera::Describe(TypeBuilder<Camera>& type) {
    type.Field<&Camera::fieldOfView>(RangeAttribute{1, 179})
        .Field<&Camera::nearest>()
        .Field<&Camera::farthest>()
        .Field<&Camera::background>()
        .Field<&Camera::layers>()
        .Field<&Camera::depth>();
}

Matrix4 Camera::FromWorld(float aspect) const {
    auto pose = Matrix4::FromPose(Owner().Position(), Owner().Rotation(), {1, 1, 1});
    return Matrix4::Perspective(fieldOfView, aspect, nearest, farthest) * pose.Inverse();
}

float Camera::BeforeCut(const Vector3& place) const { return Dot({cut.x, cut.y, cut.z}, place) + cut.w; }

Vector3 Camera::FirstSeen(const Vector3& place) const {
    auto eye = Owner().Position();
    auto behind = -BeforeCut(eye), before = BeforeCut(place);
    if (behind <= 0) return eye;
    return eye + (place - eye) * std::min(behind / (behind + std::max(before, 0.0f)), 0.99f);
}

Vector2 Camera::HalfView(float aspect) const {
    auto up = std::tan(fieldOfView * DegreesToRadians / 2);
    return {up * aspect, up};
}

Vector3 Camera::ToScreen(const Vector3& place) const {
    constexpr float Least = 1e-6f;  // avoids a division by 0 for a place exactly beside the camera
    auto size = Screen::Current().Size();
    auto half = HalfView(size.x / size.y);
    auto seen = Owner().Rotation().Inverse() * (place - Owner().Position());
    auto ahead = std::abs(seen.z) < Least ? Least : seen.z;
    return {(seen.x / (ahead * half.x) + 1) / 2 * size.x, (seen.y / (ahead * half.y) + 1) / 2 * size.y,
            seen.z};
}

Vector3 Camera::ToWorld(Vector2 point, float ahead) const {
    auto size = Screen::Current().Size();
    auto half = HalfView(size.x / size.y);
    Vector3 seen{(point.x / size.x * 2 - 1) * half.x, (point.y / size.y * 2 - 1) * half.y, 1};
    return Owner().Position() + Owner().Rotation() * (seen * ahead);
}

Ray Camera::RayThrough(Vector2 point) const {
    auto end = ToWorld(point, farthest), from = FirstSeen(end);
    return {from, Normalized(end - from), farthest};
}

void RegisterCamera(TypeRegistry& types) { AddComponent<Camera>(types, "Platform.Camera"); }

}  // namespace platform
