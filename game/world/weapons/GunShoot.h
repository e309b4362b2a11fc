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

/// A gun that fires straight ahead from `gunEnd` and leaves a mark that fits the surface, for example a hole
/// in metal. To aim it, add a GunAim to its object or to a parent.
class GunShoot : public Component {
public:
    static void Describe(TypeBuilder<GunShoot>& type);

    float fireRate = 0;     ///< seconds between shots (despite its name)
    float weaponRange = 0;  ///< metres
    Ref<SceneObject> gunEnd;
    Ref<Particles> muzzleFlash, cartridgeEjection;
    /// Templates of the marks on each kind of surface.
    Ref<SceneObject> metalHitEffect, sandHitEffect, stoneHitEffect;
    Ref<SceneObject> waterLeakEffect, waterLeakExtinguishEffect, woodHitEffect;
    std::vector<Ref<SceneObject>> fleshHitEffects;
    double nextFire = 0;  ///< game time from which the next shot is possible, in seconds
    WeakRef<Animator> anim;
    WeakRef<GunAim> gunAim;

    void HandleHit(const RayHit& hit);
    static void SpawnDecal(const RayHit& hit, const SceneObject* original);

    void OnStart() override;
    void OnFrame() override;
};

/// Marks an object as a target for the player's shots. No code looks for this mark.
class PlayerShootTarget : public Component {
public:
    static void Describe(TypeBuilder<PlayerShootTarget>&) {}
};

}  // namespace Game
