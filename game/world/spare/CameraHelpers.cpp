#include "game/world/spare/CameraHelpers.h"

#include "game/base/PlaceCopy.h"
#include "game/world/controls/CameraManager.h"
#include "platform/cameras/CameraStages.h"
#include "platform/core/TypeSource.h"
#include "platform/render/Camera.h"
#include "platform/scene/World.h"

namespace Game {

void LockCamera::Describe(TypeBuilder<LockCamera>& type) {
    type.Field<&LockCamera::m_MinXRotation>().Field<&LockCamera::m_MaxXRotation>();
}

void LockCamera::Shape(CameraView& view, const CameraRig&, float) {
    view.rotation.x = std::min(std::max(view.rotation.x, m_MinXRotation), m_MaxXRotation);
}

void CameraOrbital::Describe(TypeBuilder<CameraOrbital>& type) { type.Field<&CameraOrbital::vcam>(); }

void CameraOrbital::OnFrame() {
    constexpr float Speed = 50;  // degrees per second
    if (auto orbit = vcam ? vcam->Stage<OrbitStage>() : nullptr)
        orbit->angle += Speed * World().Time().Delta();
}

void LookAt::OnFrame() {
    auto manager = CameraManager::Ins->Get();
    auto camera = manager ? manager->GetActiveCamera() : nullptr;
    if (camera) Owner().SetRotation(Quaternion::LookAlong(camera->Owner().Position() - Owner().Position()));
}

void FollowTarget::Describe(TypeBuilder<FollowTarget>& type) { type.Field<&FollowTarget::target>(); }

void FollowTarget::OnFrame() {
    if (target) PutAt(Owner(), *target);
}

void RegisterCameraHelpers(TypeRegistry& types) {
    AddComponent<LockCamera>(types, "Game.LockCamera");
    AddComponent<CameraOrbital>(types, "Game.CameraOrbital");
    AddComponent<LookAt>(types, "Game.LookAt");
    AddComponent<FollowTarget>(types, "Game.FollowTarget");
}

}  // namespace Game
