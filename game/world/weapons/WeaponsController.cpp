#include "game/world/weapons/WeaponsController.h"

#include <algorithm>

#include "game/base/Alarm.h"
#include "game/world/people/Player.h"
#include "game/world/weapons/Projectile.h"
#include "game/world/weapons/Weapon.h"
#include "platform/core/Random.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Physics.h"
#include "platform/sounds/SoundSource.h"

namespace Game {
namespace {

/// Creates the copy at its final place and then detaches it, so that its sounds and effects start there.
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
    volley.clear();
    auto readyFor = SinceLoad() - _lastTimeShoot;
    for (int32_t i = 0; currentWeapon && i < currentWeapon->bulletPerShot; ++i)
        Fire(*currentWeapon, shootingDirection);
    // A weapon that got ready between two frames fires again earlier, or a rifle would be slow at low frame
    // rates.
    if (readyFor < World().Time().Delta()) _lastTimeShoot -= readyFor;
}

/// Metres that a bullet of this character can fly before it hits something. At most the length of `way`.
float WeaponsController::FreeWay(const Vector3& from, const Vector3& way) const {
    auto free = way.Length();
    for (auto& hit : Physics::Current().CastAll({from, Normalized(way), free})) {
        auto& met = hit.collider->Owner();
        if (&met != &Owner() && !met.IsBelow(Owner()) && !met.Find<Projectile>())
            free = std::min(free, hit.distance);
    }
    return free;
}

bool WeaponsController::IsFree(const Vector3& from, const Vector3& to) const {
    constexpr float Surface = 0.05f;  // metres; ignore the surface of the object at `to`
    return FreeWay(from, to - from) > (to - from).Length() - Surface;
}

/// Corrects where a bullet starts, and returns its direction. A barrel is longer than an arm: it can reach
/// through a thin wall, or past a person who stands close. Then the bullet starts in front of that obstacle
/// and flies into it. But if only the barrel is blocked, for example by the corner of a house, and the way
/// from the player's chest to the target is free, the bullet starts on it, as far ahead as the muzzle is.
Vector3 WeaponsController::DrawBack(SceneObject& bullet, const Vector3& direction) const {
    constexpr float Before = 0.1f, Corner = 1;
    auto muzzle = bullet.Position(), chest = Owner().Position(), aimed = muzzle + direction;
    chest.y = muzzle.y;
    auto barrel = muzzle - chest;
    auto reach = barrel.Length(), free = FreeWay(chest, barrel);
    auto isBarrelFree = free == reach;
    auto ahead = muzzle + direction * std::min(1.0f, Corner / direction.Length());
    auto isBlocked = !isBarrelFree || !IsFree(muzzle, ahead);
    if (isPlayer && isBlocked && (aimed - chest).Length() > reach && IsFree(chest, aimed)) {
        barrel = aimed - chest;
        free = reach;
    } else if (isBarrelFree) {
        return direction;
    }
    auto way = Normalized(barrel);
    bullet.SetPosition(chest + way * std::max(0.0f, free - Before));
    return way * direction.Length();
}

/// The bullets of one shot, for example of a shotgun, start at the same place. Lets them pass through each
/// other.
void WeaponsController::JoinVolley(SceneObject& bullet) {
    auto solid = bullet.Find<Collider>();
    if (!solid) return;
    for (auto& other : volley) {
        if (other) Physics::Current().Ignore(*other, *solid);
    }
    if (!volley.empty()) {  // only the first bullet makes the sounds of the shot and of the hit
        for (auto sound : bullet.FindAllBelow<SoundSource>(true)) sound->SetEnabled(false);
    }
    volley.emplace_back(solid);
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
        JoinVolley(*bullet);
        auto way = DrawBack(*bullet, direction);
        if (auto body = bullet->Find<Body>())
            body->SetVelocity(Quaternion::FromEuler({x, y, z}) * way * weapon.BulletSpeed);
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
