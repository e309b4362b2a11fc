#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Animator;
}

namespace Game {

class AimRig;
class Player;
class ThirdPersonController;
class Weapon;
class WeaponsController;
struct CameraParameters;

/// Chooses the camera, and moves the arms and the weapon, to suit what the player is doing. Bots have this
/// component, too, because other code reads its fields.
class ManageTPController : public Component {
public:
    static void Describe(TypeBuilder<ManageTPController>& type);

    WeakRef<Player> player;
    std::vector<WeakRef<SceneObject>> AllFoundWeapons;
    bool hasActiveWeapon = false, isShooting = false;
    Ref<AimRig> PlayerRig;
    Ref<SceneObject> SecondHandRig_target;
    Ref<ThirdPersonController> thirdPersonController;
    Ref<Animator> PlayerAnimator;
    Ref<SceneObject> IdleCamera, WeaponIdleCamera, WeaponAimCamera;
    Ref<SceneObject> target;  ///< what the player's camera follows
    std::vector<Ref<SceneObject>> headMeshes;
    Ref<SceneObject> carTheftCamera;
    Ref<SceneObject> fightCamera;  ///< active while an opponent is near, and for a moment after
    int32_t aimValue = 0;
    /// The point that was in the middle of the screen at the last shot. The bullet may have hit something in
    /// front of it.
    Vector3 sightedPoint;
    WeakRef<WeaponsController> weaponController;
    Vector3 initWeaponParentLocalPosition;
    Quaternion initWeaponParentLocalRotation;

    void StickCameraToPlayer();
    void StickCameraToVehicle(SceneObject* followTransform);
    void StickCameraToVehicle(const CameraParameters& parameters);
    void Shoot();
    void CmdSetAimValue(int32_t value) { aimValue = value; }
    void RpcSetAimValue(int32_t value) { aimValue = value; }
    void HideHeadMesh();

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    void Aim(Weapon& weapon);
    bool IsPlayer() const;
    bool IsFighting();
    void ShowVehicleCamera(bool isShown);
    void EndShot() { isShooting = false; }

    double foughtAt = -10;  ///< game time at which an opponent was last near
};

}  // namespace Game
