#pragma once

#include "game/world/people/AttackType.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/Component.h"

namespace Game {

class Health;
class VehicleHealth;

/// A bullet or rocket in flight. It damages the first object that it hits.
class Projectile : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<Projectile>& type);

    float Damage = 20;
    Ref<SceneObject> commonHitEffect;  ///< template of the bullet hole; people get none
    bool _hitted = false;
    Game::AttackType AttackType = Game::AttackType::Minigun;
    Ref<SceneObject> _projectileModel;
    Ref<SceneObject> gunfireEffect;  ///< effect of the shot itself; stays where the shot was fired
    bool fromPlayer = false;

    virtual void OnCollided(SceneObject& /*objectCollidedWith*/) {}
    virtual void OnCollidedRPC();

    void TakeDamage(Health& health, float damage, bool isFromPlayer);
    void TakeDamageVehicle(VehicleHealth& health, float damage, bool isFromPlayer);
    void StopProjectile();
    void SpawnHitEffect(const Hit& collision, SceneObject& on);

    void OnCreate() override;
    void OnStart() override;
    void OnHit(const Hit& hit) override;
};

/// A plain bullet.
class NetworkBullet : public Projectile {
public:
    static void Describe(TypeBuilder<NetworkBullet>&) {}
};

}  // namespace Game
