/*
 * Repeats a fade and its particles in a cycle of spawnEffectTime plus pause. OnStart plays the
 * particles for the first cycle, and OnFrame replays them whenever the timer starts over. Renderer
 * and particles are optional, and each works without the other.
 */
#include "game/world/spare/SpawnEffect.h"

#include <algorithm>

#include "platform/render/MeshView.h"
#include "platform/render/Particles.h"
#include "platform/scene/World.h"

namespace Game {

void SpawnEffect::Describe(TypeBuilder<SpawnEffect>& type) {
    type.Field<&SpawnEffect::spawnEffectTime>().Field<&SpawnEffect::pause>().Field<&SpawnEffect::fadeIn>();
}

/// Applies the start of fadeIn at once, so that the object isn't fully visible in its first frame.
void SpawnEffect::OnCreate() {
    _renderer = Find<MeshView>();
    if (_renderer) _renderer->presence = fadeIn.At(0);
}

void SpawnEffect::OnStart() {
    shaderProperty = "_cutoff";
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
    // The limit holds the end of the curve during the pause: with a time of 2, a timer of 0.5
    // gives 0.25 and 2.5 gives 1. A time of 0 stays at the start of the curve.
    auto share = spawnEffectTime > 0 ? std::clamp(timer / spawnEffectTime, 0.0f, 1.0f) : 0;
    _renderer->presence = fadeIn.At(share);
    for (size_t at = 0; at < _renderer->MaterialCount(); ++at) {
        if (auto material = _renderer->MaterialAt(at))
            _renderer->OwnMaterial(material->name)->values[shaderProperty] = _renderer->presence;
    }
}

void RegisterSpawnEffect(TypeRegistry& types) { AddComponent<SpawnEffect>(types, "Game.SpawnEffect"); }

}  // namespace Game
