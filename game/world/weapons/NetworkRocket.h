#pragma once

#include <optional>

#include "game/world/weapons/Projectile.h"

namespace Game {

class RocketExplosionRadius;

/// A rocket, which also damages vehicles and people around the place that it hits.
class NetworkRocket : public Projectile {
public:
    static void Describe(TypeBuilder<NetworkRocket>& type);

    Ref<SceneObject> RocketExplosion;  ///< template of the visible explosion
    Ref<RocketExplosionRadius> ExplosionDamage;
    float Radius = 0;  ///< metres around the rocket in which vehicles and people are damaged

    void Detonate();
    void OnCollided(SceneObject& objectCollidedWith) override;
    void OnCollidedRPC() override;
};

/// The zone around an exploding rocket. The first vehicle or person found inside is the center of a second
/// explosion, which adds to the damage by NetworkRocket::Detonate().
class RocketExplosionRadius : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<RocketExplosionRadius>& type);

    WeakRef<Projectile> _myOwner;
    float radius = 10;

    void SetupExpliosion(Projectile& owner);
    void OnEnter(Collider& other) override { OnInside(other); }
    void OnInside(Collider& other) override;

private:
    std::optional<double> wentOffAt;
    bool hasHarmed = false;
};

}  // namespace Game
