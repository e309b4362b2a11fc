#pragma once

#include <memory>
#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Picture;
}

namespace Game {

/// Something to fight with: a gun that fires copies of its bullet, or a thing that makes punches harder.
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
    float shootingMinInterval = 0.2f, shootingMaxInterval = 0.2f;  ///< seconds
    float BulletSpread = 0.5f;                                     ///< degrees at most, about each axis
    Ref<SceneObject> aimParentLocalTarget;
    std::string WeaponIdleTriggerName, WeaponAimTriggerName, WeaponShootAnimationName;  ///< animator states
    float WeaponShootAnimationLength = 0.2f;
    Ref<SceneObject> Crosshair;
    std::shared_ptr<Picture> sign;  ///< icon for the button that uses the weapon
    float damage = 10;
    float calculatedDPS = 10;

    SceneObject* playerTransform() const;  ///< who carries it
    float GetMeleeWeapon() const { return shootingWeapon ? 10 : damage; }
    void CalculateDPS();
};

}  // namespace Game
