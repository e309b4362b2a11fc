#include "game/world/weapons/GunShoot.h"

#include "game/base/Pick.h"
#include "game/base/PlaceCopy.h"
#include "game/world/controls/DesktopInput.h"
#include "game/world/weapons/GunAim.h"
#include "platform/animation/Animator.h"
#include "platform/core/TypeSource.h"
#include "platform/render/Particles.h"
#include "platform/sounds/SoundSource.h"

namespace Game {

void GunShoot::Describe(TypeBuilder<GunShoot>& type) {
    type.Field<&GunShoot::fireRate>()
        .Field<&GunShoot::weaponRange>()
        .Field<&GunShoot::gunEnd>()
        .Field<&GunShoot::muzzleFlash>()
        .Field<&GunShoot::cartridgeEjection>()
        .Field<&GunShoot::metalHitEffect>()
        .Field<&GunShoot::sandHitEffect>()
        .Field<&GunShoot::stoneHitEffect>()
        .Field<&GunShoot::waterLeakEffect>()
        .Field<&GunShoot::waterLeakExtinguishEffect>()
        .Field<&GunShoot::woodHitEffect>()
        .Field<&GunShoot::fleshHitEffects>();
}

void GunShoot::OnStart() {
    anim = Find<Animator>();
    gunAim = Owner().FindUpward<GunAim>();
}

void GunShoot::OnFrame() {
    auto now = World().Time().Time();
    if (!DesktopInput::FiredOne() || now <= nextFire || (gunAim && gunAim->isOutOfBounds)) return;
    nextFire = now + fireRate;
    for (auto& effect : {muzzleFlash, cartridgeEjection}) {
        if (effect) effect->Play();
    }
    if (anim) anim->Trigger("Fire");
    if (auto sound = Find<SoundSource>()) sound->Play();
    if (!gunEnd) return;
    Ray ray{gunEnd->Position(), gunEnd->Rotation() * Vector3{0, 0, 1}, weaponRange};
    if (auto hit = Physics::Current().Cast(ray)) HandleHit(*hit);
}

void GunShoot::HandleHit(const RayHit& hit) {
    auto& surface = hit.collider->surface;
    if (surface == "Metal") SpawnDecal(hit, metalHitEffect);
    if (surface == "Sand") SpawnDecal(hit, sandHitEffect);
    if (surface == "Stone") SpawnDecal(hit, stoneHitEffect);
    if (surface == "Wood") SpawnDecal(hit, woodHitEffect);
    if (surface == "WaterFilled" || surface == "WaterFilledExtinguish") {
        SpawnDecal(hit, surface == "WaterFilled" ? waterLeakEffect : waterLeakExtinguishEffect);
        SpawnDecal(hit, metalHitEffect);
    }
    if ((surface == "Meat" || surface == "Character") && !fleshHitEffects.empty())
        SpawnDecal(hit, Pick(fleshHitEffects));
}

void GunShoot::SpawnDecal(const RayHit& hit, const SceneObject* original) {
    if (!original) return;
    auto mark = CopyTo(*original, hit.point, Quaternion::LookAlong(hit.normal));
    mark->SetParent(&hit.collider->Owner());
    mark->SetActive(true);
}

void RegisterGunShoot(TypeRegistry& types) {
    AddComponent<GunShoot>(types, "Game.GunShoot");
    AddComponent<PlayerShootTarget>(types, "Game.PlayerShootTarget");
}

}  // namespace Game
