#include "game/world/people/ManageTPController.h"

#include "game/base/Show.h"
#include "game/base/Smoothing.h"
#include "game/world/controls/CameraFollow.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/controls/GameInput.h"
#include "game/world/people/AimRig.h"
#include "game/world/people/Health.h"
#include "game/world/people/MMAModule.h"
#include "game/world/people/Player.h"
#include "game/world/people/ThirdPersonController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/weapons/Weapon.h"
#include "game/world/weapons/WeaponsController.h"
#include "platform/animation/Animator.h"
#include "platform/cameras/CameraRig.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Walker.h"
#include "platform/render/Camera.h"
#include "platform/scene/World.h"
#include "platform/sounds/SoundSource.h"

namespace Game {
void ManageTPController::Describe(TypeBuilder<ManageTPController>& type) {
    using T = ManageTPController;
    type.Field<&T::PlayerRig>()
        .Field<&T::SecondHandRig_target>()
        .Field<&T::thirdPersonController>()
        .Field<&T::PlayerAnimator>()
        .Field<&T::IdleCamera>()
        .Field<&T::WeaponIdleCamera>()
        .Field<&T::WeaponAimCamera>()
        .Field<&T::target>()
        .Field<&T::headMeshes>()
        .Field<&T::carTheftCamera>()
        .Field<&T::fightCamera>()
        .Method("StickCameraToPlayer", &T::StickCameraToPlayer)
        .Method("CmdSetAimValue", &T::CmdSetAimValue)
        .Method("RpcSetAimValue", &T::RpcSetAimValue)
        .Method("HideHeadMesh", &T::HideHeadMesh)
        .Method("EndShot", &T::EndShot);
}

void ManageTPController::OnCreate() {
    weaponController = Find<WeaponsController>();
    player = Find<Player>();
    if (!PlayerRig) PlayerRig = Find<AimRig>();
    if (!PlayerAnimator) PlayerAnimator = Find<Animator>();
    if (!thirdPersonController) thirdPersonController = Find<ThirdPersonController>();
    if (!IsPlayer() || !weaponController || !weaponController->weaponsParent) return;
    initWeaponParentLocalPosition = weaponController->weaponsParent->LocalPosition();
    initWeaponParentLocalRotation = weaponController->weaponsParent->LocalRotation();
}

bool ManageTPController::IsPlayer() const { return player && player->isPlayer; }

void ManageTPController::OnStart() {
    if (IsPlayer()) {
        if (auto walker = Find<Walker>()) walker->SetEnabled(true);
        if (thirdPersonController) thirdPersonController->SetEnabled(true);
        StickCameraToPlayer();
        if (!World().FindAny<Ears>()) Owner().Add<Ears>();
        SetActive(WeaponIdleCamera, false);
        SetActive(WeaponAimCamera, false);
    }
    if (weaponController && weaponController->weaponsParent) {
        for (auto weapon : weaponController->weaponsParent->Children()) {
            AllFoundWeapons.push_back(weapon);
            hasActiveWeapon |= weapon->IsActive();
        }
    }
    if (!hasActiveWeapon && PlayerAnimator) PlayerAnimator->SetLayerWeight(1, 0);
}

// Changing between the cameras of the player and of his vehicle

void ManageTPController::ShowVehicleCamera(bool isShown) {
    auto manager = CameraManager::Ins->Get();
    if (auto follow = CameraFollow::Ins->Get(); follow && follow->camera) {
        auto before = manager ? manager->playerCamera.Get() : nullptr;
        if (isShown && before && before->IsActive()) {  // let the vehicle camera start from the last picture
            follow->Owner().SetPosition(before->Owner().Position());
            follow->Owner().SetRotation(before->Owner().Rotation());
        }
        follow->camera->SetEnabled(isShown);
    }
    auto shoulderCamera = World().FindByName("PlayerFollowCamera");
    auto rig = shoulderCamera ? shoulderCamera->Find<CameraRig>() : nullptr;
    if (rig) rig->SetEnabled(!isShown);
    if (manager) {
        if (manager->playerCamera) manager->playerCamera->SetEnabled(!isShown);
        if (manager->vehicleCamera) manager->vehicleCamera->SetEnabled(isShown);
    }
    if (isShown || !rig || !target) return;
    rig->target = target;
    rig->Cut();
}

void ManageTPController::StickCameraToPlayer() { ShowVehicleCamera(false); }

void ManageTPController::StickCameraToVehicle(SceneObject* followTransform) {
    if (auto follow = CameraFollow::Ins->Get()) follow->SetTarget(followTransform);
    ShowVehicleCamera(true);
}

void ManageTPController::StickCameraToVehicle(const CameraParameters& parameters) {
    if (auto follow = CameraFollow::Ins->Get()) follow->SetTarget(parameters);
    ShowVehicleCamera(true);
}

void ManageTPController::HideHeadMesh() {
    auto show = [](ManageTPController& self) -> Routine {
        co_yield Seconds(0.7f);
        SetAllActive(self.headMeshes, true);
    };
    StartRoutine(show(*this));
}

// Aiming, and the cameras for aiming and for fights

void ManageTPController::OnFrame() {
    if (!IsPlayer()) return;
    auto input = GameInput::Ins->Get();
    auto isUp = !player->healthModule || player->healthModule->IsStanding();
    auto isAiming = input && input->aim && isUp;
    // FollowAim() must run in the frame in which the camera changes, or the view would jump. The OnFrame() of
    // ThirdPersonController calls it, too, but doesn't run while the player lies on the ground.
    if (thirdPersonController) thirdPersonController->FollowAim();
    auto weapon = weaponController ? weaponController->currentWeapon.Get() : nullptr;
    SetActive(WeaponAimCamera, isAiming);
    if (weapon) SetActive(weapon->Crosshair, isAiming);
    if (weapon && isAiming) Aim(*weapon);
    SetActive(carTheftCamera, PlayerAnimator && PlayerAnimator->State() == "KickOut");
    SetActive(fightCamera, IsFighting());
}

/// Whether the player fights with his fists, or did so a moment ago. Without this delay, the camera would
/// change back and forth between two blows.
bool ManageTPController::IsFighting() {
    constexpr double Length = 1.5;  // seconds for which the fight camera stays on after a fight
    auto fists = player->mmaModule.Get();
    auto isOnFoot = !player->playerInteraction || !player->playerInteraction->ride.IsOn();
    auto now = World().Time().Time();
    if (fists && fists->HasOpponent() && isOnFoot) foughtAt = now;
    return isOnFoot && now < foughtAt + Length;
}

void ManageTPController::Aim(Weapon& weapon) {
    constexpr float Quickness = 20;
    auto share = Quickness * World().Time().Delta();
    aimValue = 1;
    weapon.isAiming = true;
    auto hasShot = player->aimDirection != Vector3();
    auto body = weapon.playerTransform();
    if (body && hasShot) {
        // Turn the weapon along the way from its muzzle to the target. If the target is very close, this
        // way may point sideways: then turn the weapon to the point in the middle of the screen.
        constexpr float Close = 1;  // metres between the muzzle and the target
        auto isClose = player->aimDirection.Length() < Close;
        auto way = isClose ? sightedPoint - body->Position() : player->aimDirection;
        TurnTowards(*body, Normalized(way), share);
    }
    if (PlayerRig && hasShot) {
        constexpr float ShoulderHeight = 1.4f;
        auto way = sightedPoint - Owner().Position() - Vector3{0, ShoulderHeight, 0};
        PlayerRig->weight = 1;
        PlayerRig->pitch = -std::atan2(way.y, std::hypot(way.x, way.z)) / DegreesToRadians;
    }
    if (SecondHandRig_target && weapon.LeftHandPosition) {
        SecondHandRig_target->SetPosition(weapon.LeftHandPosition->Position());
        SecondHandRig_target->SetLocalRotation(weapon.LeftHandRotation);
    }
    if (!isShooting && PlayerAnimator && !weapon.WeaponAimTriggerName.empty())
        PlayerAnimator->Play(weapon.WeaponAimTriggerName);
    if (thirdPersonController) {
        thirdPersonController->SetRotateOnMove(false);
        // Melee weapons have no aimSensitivity. The player may hold such a weapon while he aims, for example
        // when he is putting handcuffs on somebody.
        if (weapon.aimSensitivity > 0) thirdPersonController->SetSensitivity(weapon.aimSensitivity);
    }
    if (weapon.aimParentLocalTarget && weaponController->weaponsParent) {
        auto& parent = *weaponController->weaponsParent;
        parent.SetLocalRotation(
            Mix(parent.LocalRotation(), weapon.aimParentLocalTarget->LocalRotation(), share));
    }
}

void ManageTPController::Shoot() {
    auto weapon = weaponController ? weaponController->currentWeapon.Get() : nullptr;
    if (!weapon) return;
    CancelCalls("EndShot");
    isShooting = true;
    if (PlayerAnimator && !weapon->WeaponShootAnimationName.empty())
        PlayerAnimator->Play(weapon->WeaponShootAnimationName);
    CallLater("EndShot", weapon->WeaponShootAnimationLength);
}

void RegisterManageTPController(TypeRegistry& types) {
    AddComponent<ManageTPController>(types, "Game.ManageTPController");
}

}  // namespace Game
