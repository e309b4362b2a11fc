#include "game/world/weapons/NetworkRocket.h"

#include "game/world/bots/TrafficCar.h"
#include "game/world/people/Health.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/weapons/ExplosiveObject.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Physics.h"
#include "platform/render/Particles.h"

namespace Game {
namespace {

bool CanBeHarmed(const SceneObject& object) { return object.Tag() == "Vehicle" || object.Tag() == "Player"; }

/// Damages all vehicles and people within the radius, however far from the center they are. A body with
/// several colliders is damaged once for each. Explosive objects explode, too.
void HarmAround(Projectile& shot, const Vector3& center, float radius) {
    constexpr float ToVehicles = 50, ToPeople = 100;
    std::vector<Ref<Collider>> near;
    for (auto collider : Physics::Current().Within(center, radius)) near.push_back(collider);
    for (auto& collider : near) {
        if (!collider) continue;
        auto& object = collider->Owner();
        if (object.Tag() == "Vehicle" || object.Find<TrafficCar>()) {
            if (auto health = VehicleHealth::Harmed(object))
                shot.TakeDamageVehicle(*health, ToVehicles, false);
        } else if (object.Tag() == "Player") {
            if (auto health = object.Find<Health>()) shot.TakeDamage(*health, ToPeople, false);
        } else if (auto explosive = object.FindUpward<ExplosiveObject>()) {
            explosive->TakeDamage(explosive->currentHealth);
        }
    }
}

}  // namespace

void NetworkRocket::Describe(TypeBuilder<NetworkRocket>& type) {
    type.Field<&NetworkRocket::RocketExplosion>()
        .Field<&NetworkRocket::ExplosionDamage>()
        .Field<&NetworkRocket::Radius>()
        .Method("Detonate", &NetworkRocket::Detonate);
}

void NetworkRocket::OnCollided(SceneObject& objectCollidedWith) {
    Projectile::OnCollided(objectCollidedWith);
    if (ExplosionDamage) ExplosionDamage->SetupExpliosion(*this);
    Detonate();
}

void NetworkRocket::Detonate() { HarmAround(*this, Owner().Position(), Radius); }

void NetworkRocket::OnCollidedRPC() {
    constexpr float Seconds = 10;
    Projectile::OnCollidedRPC();
    if (!RocketExplosion) return;
    auto explosion = World().Copy(*RocketExplosion, &Owner());
    for (auto particles : explosion->FindAllBelow<Particles>()) particles->Play();
    explosion->DestroyAfter(Seconds);
}

void RocketExplosionRadius::Describe(TypeBuilder<RocketExplosionRadius>& type) {
    type.Field<&RocketExplosionRadius::radius>();
}

void RocketExplosionRadius::SetupExpliosion(Projectile& owner) {
    _myOwner = &owner;
    Owner().SetActive(true);
}

/// Called in each physics step for each object in the zone. Causes damage once, around the first vehicle or
/// person. Objects that come into the zone after the explosion are ignored.
void RocketExplosionRadius::OnInside(Collider& other) {
    constexpr float Seconds = 3;
    auto now = World().Time().Time();
    if (!wentOffAt) {
        wentOffAt = now;
        Owner().DestroyAfter(Seconds);
    }
    if (hasHarmed || now > *wentOffAt || !_myOwner || !CanBeHarmed(other.Owner())) return;
    hasHarmed = true;
    HarmAround(*_myOwner, other.Owner().Position(), radius);
}

void RegisterNetworkRocket(TypeRegistry& types) {
    AddComponent<NetworkRocket, Projectile>(types, "Game.NetworkRocket");
    AddComponent<RocketExplosionRadius>(types, "Game.RocketExplosionRadius");
}

}  // namespace Game
