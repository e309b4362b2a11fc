#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/physics/Physics.h"

namespace platform {
class Animator;
class Particles;
}  // namespace platform

namespace Game {

class GunAim;

/// Fires at what a GunAim above it points at, and leaves a mark that fits what was hit.
class GunShoot : public Component {
public:
    static void Describe(TypeBuilder<GunShoot>& type);

    float fireRate = 0;     ///< seconds between shots
    float weaponRange = 0;  ///< metres
    Ref<SceneObject> gunEnd;
    Ref<Particles> muzzleFlash, cartridgeEjection;
    Ref<SceneObject> metalHitEffect, sandHitEffect, stoneHitEffect;  ///< to be copied, like these:
    Ref<SceneObject> waterLeakEffect, waterLeakExtinguishEffect, woodHitEffect;
    std::vector<Ref<SceneObject>> fleshHitEffects;
    double nextFire = 0;  ///< scaled time before which there is no shot
    WeakRef<Animator> anim;
    WeakRef<GunAim> gunAim;

    void HandleHit(const RayHit& hit);
    static void SpawnDecal(const RayHit& hit, const SceneObject* original);

    void OnStart() override;
    void OnFrame() override;
};

/// Marks something to shoot at.
class PlayerShootTarget : public Component {
public:
    static void Describe(TypeBuilder<PlayerShootTarget>&) {}
};

}  // namespace Game
