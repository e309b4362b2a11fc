#include "game/world/weapons/Weapon.h"

#include "game/world/people/Player.h"
#include "platform/core/TypeSource.h"
#include "platform/pictures/Picture.h"

namespace Game {

void Weapon::Describe(TypeBuilder<Weapon>& type) {
    type.Field<&Weapon::shootingWeapon>()
        .Field<&Weapon::normalSensitivity>()
        .Field<&Weapon::aimSensitivity>()
        .Field<&Weapon::CurrentWeaponBulletSpawnPoint>()
        .Field<&Weapon::CartridgeEjectEffectSpawnPoint>()
        .Field<&Weapon::LeftHandPosition>()
        .Field<&Weapon::LeftHandRotation>()
        .Field<&Weapon::CartridgeEjectTemplate>()
        .Field<&Weapon::WeaponBulletTemplate>()
        .Field<&Weapon::BulletSpeed>()
        .Field<&Weapon::bulletPerShot>()
        .Field<&Weapon::shootingMinInterval>()
        .Field<&Weapon::shootingMaxInterval>()
        .Field<&Weapon::BulletSpread>()
        .Field<&Weapon::aimParentLocalTarget>()
        .Field<&Weapon::WeaponIdleTriggerName>()
        .Field<&Weapon::WeaponAimTriggerName>()
        .Field<&Weapon::WeaponShootAnimationName>()
        .Field<&Weapon::WeaponShootAnimationLength>()
        .Field<&Weapon::Crosshair>()
        .Field<&Weapon::sign>()
        .Field<&Weapon::damage>()
        .Method("CalculateDPS", &Weapon::CalculateDPS);
}

SceneObject* Weapon::playerTransform() const {
    if (!_playerTran) {
        if (auto player = Owner().FindUpward<Player>()) _playerTran = &player->Owner();
    }
    return _playerTran;
}

void Weapon::CalculateDPS() {
    auto interval = (shootingMinInterval + shootingMaxInterval) / 2;
    calculatedDPS = interval > 0 ? damage * static_cast<float>(bulletPerShot) / interval : damage;
}

void RegisterWeapon(TypeRegistry& types) { AddComponent<Weapon>(types, "Game.Weapon"); }

}  // namespace Game
