#include "game/world/spare/ExplosiveObject.h"

#include "game/base/PlaceCopy.h"
#include "game/base/Smoothing.h"
#include "game/world/weapons/Projectile.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {

void ExplosiveObject::Describe(TypeBuilder<ExplosiveObject>& type) {
    type.Field<&ExplosiveObject::hitEffect>()
        .Field<&ExplosiveObject::explosionEffect>()
        .Field<&ExplosiveObject::defaultMesh>()
        .Field<&ExplosiveObject::destroyedMesh>()
        .Field<&ExplosiveObject::onExplosion>()
        .Field<&ExplosiveObject::currentHealth>()
        .Method("TakeDamage", &ExplosiveObject::TakeDamage);
}

void ExplosiveObject::SpawnHitEffect(const Vector3& position, const Quaternion& rotation) {
    if (hitEffect) CopyTo(*hitEffect, position, rotation);
}

void ExplosiveObject::OnHit(const Hit& hit) {
    constexpr int32_t OfABullet = 50;
    if (!hit.other->Owner().Find<NetworkBullet>()) return;
    if (hit.pointCount > 0) SpawnHitEffect(hit.points[0].place, FromUpTo(hit.points[0].normal));
    if (currentHealth != 0) TakeDamage(OfABullet);
}

void ExplosiveObject::OnFrame() {
    if (isExploded || currentHealth > 0) return;
    isExploded = true;
    currentHealth = 0;
    if (destroyedMesh) destroyedMesh->SetActive(true);
    if (defaultMesh) defaultMesh->SetActive(false);
    if (explosionEffect) World().Copy(*explosionEffect, &Owner());
    onExplosion.Run();
}

void RegisterExplosiveObject(TypeRegistry& types) {
    AddComponent<ExplosiveObject>(types, "Game.ExplosiveObject");
}

}  // namespace Game
