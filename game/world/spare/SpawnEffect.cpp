#include "game/world/spare/SpawnEffect.h"

#include <algorithm>

#include "platform/render/MeshView.h"
#include "platform/render/Particles.h"
#include "platform/scene/World.h"

namespace Game {

void SpawnEffect::Describe(TypeBuilder<SpawnEffect>& type) {
    type.Field<&SpawnEffect::spawnEffectTime>().Field<&SpawnEffect::pause>().Field<&SpawnEffect::fadeIn>();
}

void SpawnEffect::OnStart() {
    shaderProperty = "_cutoff";
    _renderer = Find<MeshView>();
    ps = Owner().FindBelow<Particles>();
    if (!ps) return;
    ps->duration = spawnEffectTime;
    ps->Play();
}

void SpawnEffect::OnFrame() {
    if (timer < spawnEffectTime + pause) {
        timer += World().Time().Delta();
    } else {
        if (ps) ps->Play();
        timer = 0;
    }
    if (!_renderer) return;
    auto share = spawnEffectTime > 0 ? std::clamp(timer / spawnEffectTime, 0.0f, 1.0f) : 0;
    for (auto& material : _renderer->materials) {
        if (material) _renderer->OwnMaterial(material->name)->values[shaderProperty] = fadeIn.At(share);
    }
}

void RegisterSpawnEffect(TypeRegistry& types) { AddComponent<SpawnEffect>(types, "Game.SpawnEffect"); }

}  // namespace Game
