#include "game/world/controls/CameraManager.h"

#include "game/world/controls/CameraFollow.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "platform/cameras/CameraRig.h"
#include "platform/cameras/CameraStages.h"
#include "platform/core/TypeSource.h"
#include "platform/render/Camera.h"
#include "platform/scene/World.h"

namespace Game {

void CameraManager::Describe(TypeBuilder<CameraManager>& type) {
    type.Field<&CameraManager::playerCamera>()
        .Field<&CameraManager::vehicleCamera>()
        .Field<&CameraManager::missionCompletedCamera>()
        .Field<&CameraManager::interval>()
        .Method("HideMissionCompletedCamera", &CameraManager::HideMissionCompletedCamera)
        .Method("EnableMissionCompletedAnimatedCamera",
                [](CameraManager& cameras, const Ref<SceneObject>& target, float duration,
                   const Vector3& offset) {
                    cameras.EnableMissionCompletedAnimatedCamera(target, duration, offset);
                });
}

void CameraManager::OnCreate() { Ins = this; }

Camera* CameraManager::GetActiveCamera() const {
    return playerCamera && playerCamera->IsEnabled() ? playerCamera : vehicleCamera;
}

void CameraManager::OnFrame() {
    interval -= World().Time().Delta();
    if (interval > 0) return;
    interval = 1;
    OnActiveCamera.Raise(GetActiveCamera());
}

void CameraManager::OnLateFrame() {
    constexpr float Chest = 1.2f;  // metres above the player's feet
    auto player = Player::Instance->Get();
    auto who = player ? player->playerInteraction.Get() : nullptr;
    if (playerCamera && playerCamera->IsActive() && who && !who->ride.IsOn()) {
        auto chest = player->Owner().Position() + Vector3{0, Chest, 0};
        sight.Keep(playerCamera->FirstSeen(chest), chest, nullptr, World().Time().Time());
    } else {
        sight.End();
    }
}

void CameraManager::EnableMissionCompletedAnimatedCamera(SceneObject* cameraTarget, float duration,
                                                         const Vector3& offset) {
    if (!missionCompletedCamera) return;
    missionCompletedCamera->target = missionCompletedCamera->lookAt = cameraTarget;
    if (auto follow = missionCompletedCamera->Stage<FollowStage>(); follow && offset != Vector3())
        follow->offset = offset;
    missionCompletedCamera->Owner().SetActive(true);
    CancelCalls("HideMissionCompletedCamera");
    CallLater("HideMissionCompletedCamera", duration);
    if (auto chase = CameraFollow::Ins->Get()) chase->SetEnabled(false);
}

void CameraManager::HideMissionCompletedCamera() {
    if (missionCompletedCamera) missionCompletedCamera->Owner().SetActive(false);
    if (auto chase = CameraFollow::Ins->Get()) chase->SetEnabled(true);
}

void RegisterCameraManager(TypeRegistry& types) { AddComponent<CameraManager>(types, "Game.CameraManager"); }

}  // namespace Game
