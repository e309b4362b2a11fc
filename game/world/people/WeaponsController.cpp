#include "game/world/people/WeaponsController.h"

#include "game/world/people/Alarm.h"
#include "game/world/people/Player.h"
#include "game/world/people/Projectile.h"
#include "game/world/people/Weapon.h"
#include "platform/core/Random.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Physics.h"

namespace Game {
namespace {

/// There from its first moment on, so that its sounds and effects begin there.
SceneObject* PutCopy(const SceneObject& original, SceneObject& place) {
    auto copy = place.World().Copy(original, &place);
    copy->SetParent(nullptr);
    return copy;
}

}  // namespace

void WeaponsController::Describe(TypeBuilder<WeaponsController>& type) {
    type.Field<&WeaponsController::weaponsParent>()
        .Field<&WeaponsController::currentWeapon>()
        .Field<&WeaponsController::meleeWeaponParent>()
        .Method("CalculateDPS", &WeaponsController::CalculateDPS);
}

void WeaponsController::OnCreate() {
    auto player = Find<Player>();
    isPlayer = player && player->isPlayer;
    loadedAt = World().Time().Time();
}

double WeaponsController::SinceLoad() const { return World().Time().Time() - loadedAt; }
bool WeaponsController::CanShoot() const { return _lastTimeShoot < SinceLoad(); }

void WeaponsController::ShootBullet(const Vector3& shootingDirection) {
    for (int32_t i = 0; currentWeapon && i < currentWeapon->bulletPerShot; ++i)
        Fire(*currentWeapon, shootingDirection);
}

void WeaponsController::Fire(Weapon& weapon, const Vector3& direction) {
    auto& chance = Random::Current();
    auto angle = [&] { return chance.Range(-weapon.BulletSpread, weapon.BulletSpread); };
    auto x = angle(), y = angle(), z = angle();
    Alarm::OnRaisedEvent.Raise(Owner().Position());
    _lastTimeShoot = SinceLoad() + chance.Range(weapon.shootingMinInterval, weapon.shootingMaxInterval);

    auto muzzle =
        weapon.CurrentWeaponBulletSpawnPoint ? weapon.CurrentWeaponBulletSpawnPoint.Get() : &weapon.Owner();
    if (weapon.WeaponBulletTemplate) {
        auto bullet = PutCopy(*weapon.WeaponBulletTemplate, *muzzle);
        SetCollisions(true, &Owner(), bullet);
        if (auto body = bullet->Find<Body>())
            body->SetVelocity(Quaternion::FromEuler({x, y, z}) * direction * weapon.BulletSpeed);
        if (auto projectile = bullet->Find<Projectile>()) {
            projectile->Damage = weapon.damage * (isPlayer ? Player::PowerMultiplier() : 1);
            projectile->fromPlayer = isPlayer;
        }
    }
    if (weapon.CartridgeEjectTemplate && weapon.CartridgeEjectEffectSpawnPoint)
        PutCopy(*weapon.CartridgeEjectTemplate, *weapon.CartridgeEjectEffectSpawnPoint);
}

void WeaponsController::SetCollisions(bool ignoreCollision, SceneObject* tran1, SceneObject* tran2) {
    if (!tran1 || !tran2) return;
    auto theirs = tran2->FindAllBelow<Collider>(true);
    for (auto mine : tran1->FindAllBelow<Collider>(true)) {
        for (auto other : theirs) Physics::Current().Ignore(*mine, *other, ignoreCollision);
    }
}

void WeaponsController::CalculateDPS() {
    if (!weaponsParent) return;
    for (auto weapon : weaponsParent->FindAllBelow<Weapon>(true)) weapon->CalculateDPS();
}

void RegisterWeaponsController(TypeRegistry& types) {
    AddComponent<WeaponsController>(types, "Game.WeaponsController");
}

}  // namespace Game
