#include "game/world/effects/ExtinguishableFire.h"

#include <algorithm>

#include "platform/core/TypeSource.h"
#include "platform/render/Particles.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

void PlayAnew(const Ref<Particles>& particles) {
    if (!particles) return;
    particles->SetTime(0);
    particles->Play();
}
void Stop(const Ref<Particles>& particles) {
    if (particles) particles->Stop();
}

}  // namespace

void ExtinguishableFire::Describe(TypeBuilder<ExtinguishableFire>& type) {
    type.Field<&ExtinguishableFire::fireParticleSystem>()
        .Field<&ExtinguishableFire::smokeParticleSystem>()
        .Method("Extinguish", &ExtinguishableFire::Extinguish);
}

void ExtinguishableFire::OnEnable() {
    m_isExtinguished = true;
    StartRoutine(StartFire(*this));
}

void ExtinguishableFire::Extinguish() {
    if (m_isExtinguished) return;
    m_isExtinguished = true;
    StartRoutine(PutOut(*this));
}

void ExtinguishableFire::SetFireSize(float size) {
    if (fireParticleSystem) fireParticleSystem->Owner().SetLocalScale({size, size, size});
}

Routine ExtinguishableFire::StartFire(ExtinguishableFire& self) {
    // Smoke that starts by itself does so only after OnEnable(). Wait for that, or Stop() would come too
    // early.
    co_yield NextFrame();
    Stop(self.smokeParticleSystem);
    PlayAnew(self.fireParticleSystem);
    for (float elapsed = 0; elapsed < m_FireStartingTime; elapsed += self.World().Time().Delta()) {
        self.SetFireSize(std::min(elapsed / m_FireStartingTime, 1.0f));
        co_yield NextFrame();
    }
    self.SetFireSize(1);
    self.m_isExtinguished = false;
}

Routine ExtinguishableFire::PutOut(ExtinguishableFire& self) {
    // Seconds: how long the fire smokes after its flames are gone, and then how long until it burns again.
    constexpr float Smoking = 2, Cold = 4;
    Stop(self.fireParticleSystem);
    PlayAnew(self.smokeParticleSystem);
    for (float elapsed = 0; elapsed < m_FireStartingTime; elapsed += self.World().Time().Delta()) {
        self.SetFireSize(std::max(1 - elapsed / m_FireStartingTime, 0.0f));
        co_yield NextFrame();
    }
    co_yield Seconds(Smoking);
    Stop(self.smokeParticleSystem);
    self.SetFireSize(1);
    co_yield Seconds(Cold);
    self.StartRoutine(StartFire(self));
}

void ParticleCollision::OnStart() {
    m_ParticleSystem = Find<Particles>();
    if (!m_ParticleSystem) return;
    m_ParticleSystem->Hit.Add(this, [](const ParticleHit& hit) {
        auto fire = hit.object ? hit.object->Find<ExtinguishableFire>() : nullptr;
        if (fire) fire->Extinguish();
    });
}

void RegisterExtinguishableFire(TypeRegistry& types) {
    AddComponent<ExtinguishableFire>(types, "Game.ExtinguishableFire");
    AddComponent<ParticleCollision>(types, "Game.ParticleCollision");
}

}  // namespace Game
