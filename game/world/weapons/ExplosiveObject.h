#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// An object that explodes after several shots. It is whole again when the player comes back later.
class ExplosiveObject : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<ExplosiveObject>& type);

    Ref<SceneObject> hitEffect, explosionEffect;  ///< copied for each hit, and for the explosion
    Ref<SceneObject> defaultMesh, destroyedMesh;
    AuthoredCalls onExplosion;
    bool isExploded = false;
    static constexpr int32_t FullHealth = 100;
    int32_t currentHealth = FullHealth;

    void TakeDamage(int32_t amount) { currentHealth -= amount; }
    void SpawnHitEffect(const Vector3& position, const Quaternion& rotation);
    void ComeBack();

    void OnHit(const Hit& hit) override;
    void OnFrame() override;
};

}  // namespace Game
