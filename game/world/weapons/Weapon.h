#pragma once

#include <memory>
#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Picture;
}

namespace Game {

/// A weapon: a gun that fires copies of its bullet, or a melee weapon that makes punches harder.
class Weapon : public Component {
public:
    static void Describe(TypeBuilder<Weapon>& type);

    bool shootingWeapon = false;
    mutable WeakRef<SceneObject> _playerTran;
    bool isAiming = false;
    float normalSensitivity = 0, aimSensitivity = 0;
    Ref<SceneObject> CurrentWeaponBulletSpawnPoint, CartridgeEjectEffectSpawnPoint;
    Ref<SceneObject> LeftHandPosition;
    Quaternion LeftHandRotation;
    Ref<SceneObject> CartridgeEjectTemplate, WeaponBulletTemplate;
    float BulletSpeed = 0;
    int32_t bulletPerShot = 1;
    /// Seconds between shots, chosen at random in this range.
    float shootingMinInterval = 0.2f, shootingMaxInterval = 0.2f;
    float BulletSpread = 0.5f;  ///< largest random angle about each axis, in degrees
    Ref<SceneObject> aimParentLocalTarget;
    /// Names of animator states.
    std::string WeaponIdleTriggerName, WeaponAimTriggerName, WeaponShootAnimationName;
    float WeaponShootAnimationLength = 0.2f;
    Ref<SceneObject> Crosshair;
    std::shared_ptr<Picture> sign;  ///< icon for the button that uses the weapon
    float damage = 10;
    float calculatedDPS = 10;

    SceneObject* playerTransform() const;  ///< the player or bot who carries it; null if nobody does
    float GetMeleeWeapon() const { return shootingWeapon ? 10 : damage; }
    void CalculateDPS();
};

}  // namespace Game
