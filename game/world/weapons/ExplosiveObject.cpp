#include "game/world/weapons/ExplosiveObject.h"

#include "game/base/LayerMasks.h"
#include "game/base/PlaceCopy.h"
#include "game/base/Smoothing.h"
#include "game/world/people/Player.h"
#include "game/world/weapons/Projectile.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Physics.h"
#include "platform/scene/World.h"

namespace Game {

void ExplosiveObject::Describe(TypeBuilder<ExplosiveObject>& type) {
    type.Field<&ExplosiveObject::hitEffect>()
        .Field<&ExplosiveObject::explosionEffect>()
        .Field<&ExplosiveObject::defaultMesh>()
        .Field<&ExplosiveObject::destroyedMesh>()
        .Field<&ExplosiveObject::onExplosion>()
        .Field<&ExplosiveObject::currentHealth>()
        .Method("TakeDamage", &ExplosiveObject::TakeDamage)
        .Method("ComeBack", &ExplosiveObject::ComeBack);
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
    constexpr float EffectLength = 10, Pause = 20;  // seconds; it tries to come back after each pause
    if (explosionEffect) World().Copy(*explosionEffect, &Owner())->DestroyAfter(EffectLength);
    CallLater("ComeBack", Pause, Pause);
    onExplosion.Run();
}

/// Makes the object whole again, unless the player is so near that he could see that, or a vehicle stands in
/// its place.
void ExplosiveObject::ComeBack() {
    // Metres. From `Unnoticed` on, the player is too far away to see it. The others are the height of the
    // object's middle above the ground, and its width.
    constexpr float Unnoticed = 90, Middle = 0.5f, Width = 0.7f;
    auto player = Player::Instance->Get();
    auto place = Owner().Position();
    if (player && (player->Owner().Position() - place).Length() < Unnoticed) return;
    auto& physics = Physics::Current();
    if (!physics.Within(place + Vector3{0, Middle, 0}, Width / 2, MaskOf("Vehicles")).empty()) return;
    CancelCalls("ComeBack");
    isExploded = false;
    currentHealth = FullHealth;
    if (destroyedMesh) destroyedMesh->SetActive(false);
    if (defaultMesh) defaultMesh->SetActive(true);
}

void RegisterExplosiveObject(TypeRegistry& types) {
    AddComponent<ExplosiveObject>(types, "Game.ExplosiveObject");
}

}  // namespace Game
