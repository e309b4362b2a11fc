#pragma once

#include <optional>

#include "game/world/weapons/Projectile.h"

namespace Game {

class RocketExplosionRadius;

/// A shot that also harms whoever is around.
class NetworkRocket : public Projectile {
public:
    static void Describe(TypeBuilder<NetworkRocket>& type);

    Ref<SceneObject> RocketExplosion;  ///< template of what one sees
    Ref<RocketExplosionRadius> ExplosionDamage;
    float Radius = 0;  ///< metres

    void Detonate();
    void OnCollided(SceneObject& objectCollidedWith) override;
    void OnCollidedRPC() override;
};

/// The zone of a detonation: harms once more when somebody is inside.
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
