#include "game/world/weapons/Projectile.h"

#include "game/base/PlaceCopy.h"
#include "game/base/Smoothing.h"
#include "game/world/people/Health.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Body.h"

namespace Game {

void DescribeType(TypeBuilder<AttackType>& type) {
    type.Row("Minigun", AttackType::Minigun)
        .Row("Rockets", AttackType::Rockets)
        .Row("Exploded", AttackType::Exploded)
        .Row("Gun", AttackType::Gun)
        .Row("Car", AttackType::Car)
        .Row("Plane", AttackType::Plane)
        .Row("MMA", AttackType::MMA)
        .Row("CarExploded", AttackType::CarExploded);
}

void Projectile::Describe(TypeBuilder<Projectile>& type) {
    type.Field<&Projectile::Damage>()
        .Field<&Projectile::commonHitEffect>()
        .Field<&Projectile::AttackType>()
        .Field<&Projectile::_projectileModel>()
        .Field<&Projectile::gunfireEffect>()
        .Method("OnCollidedRPC", &Projectile::OnCollidedRPC);
}

void Projectile::OnCreate() {
    constexpr float LifeTime = 5;
    Owner().DestroyAfter(LifeTime);
}

void Projectile::OnStart() {
    if (gunfireEffect) gunfireEffect->SetParent(nullptr);
}

void Projectile::OnHit(const Hit& hit) {
    if (_hitted) return;
    _hitted = true;
    Ref<SceneObject> met = &hit.other->Owner();
    auto health = met->FindUpward<Health>();
    auto vehicle = VehicleHealth::Harmed(*met);
    if (!health) SpawnHitEffect(hit, vehicle ? vehicle->Owner() : *met);
    if (vehicle) TakeDamageVehicle(*vehicle, Damage, fromPlayer);
    if (health) TakeDamage(*health, Damage, fromPlayer);
    // Stop and hide the bullet, or it would hang in the air until it is destroyed.
    Projectile::OnCollidedRPC();
    if (auto collider = Find<Collider>()) collider->SetEnabled(false);
    OnCollided(*met);
}

void Projectile::TakeDamage(Health& health, float damage, bool isFromPlayer) {
    health.TakeDamage(damage, AttackType, {}, isFromPlayer);
}

void Projectile::TakeDamageVehicle(VehicleHealth& health, float damage, bool isFromPlayer) {
    constexpr float Hardness = 0.4f;  // volume of the hit, 0 to 1: it must not be louder than the shot
    health.TakeDamage(static_cast<int32_t>(damage), isFromPlayer, true, Hardness);
}

void Projectile::StopProjectile() {
    auto body = Find<Body>();
    if (!body) return;
    body->SetVelocity({});
    body->SetKinematic(true);
}

void Projectile::SpawnHitEffect(const Hit& collision, SceneObject& on) {
    if (!commonHitEffect || collision.pointCount == 0) return;
    auto& point = collision.points[0];
    CopyTo(*commonHitEffect, point.place, FromUpTo(point.normal))->SetParent(&on);
}

void Projectile::OnCollidedRPC() {
    StopProjectile();
    if (_projectileModel) _projectileModel->SetActive(false);
}

void RegisterProjectile(TypeRegistry& types) {
    types.Add<AttackType>("Game.AttackType");
    AddComponent<Projectile>(types, "Game.Projectile");
    AddComponent<NetworkBullet, Projectile>(types, "Game.NetworkBullet");
}

}  // namespace Game
