#include "game/world/weapons/ProjectileImpact.h"

#include "game/base/Pick.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "platform/core/TypeSource.h"

namespace Game {

void ProjectileImpact::Describe(TypeBuilder<ProjectileImpact>& type) {
    type.Field<&ProjectileImpact::audioSource>()
        .Field<&ProjectileImpact::impactSounds>()
        .Field<&ProjectileImpact::detachFromParent>();
}

void ProjectileImpact::OnStart() {
    constexpr float LifeTime = 10;
    Owner().DestroyAfter(LifeTime);
    auto isOnVehicle = Owner().FindUpward<VehicleHealth>() != nullptr;
    if (detachFromParent) Owner().SetParent(nullptr);
    auto source = audioSource ? audioSource.Get() : Find<SoundSource>();
    if (!source || impactSounds.empty() || isOnVehicle) return;
    source->clip = Pick(impactSounds);
    source->Play();
}

void RegisterProjectileImpact(TypeRegistry& types) {
    AddComponent<ProjectileImpact>(types, "Game.ProjectileImpact");
}

}  // namespace Game
