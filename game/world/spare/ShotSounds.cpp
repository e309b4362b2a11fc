/*
 * Plays sounds for shots: one at once where a projectile lands, one delayed as an echo. Both
 * components go through Play, which falls back to the SoundSource on the object and stays silent
 * if there is none.
 */
#include "game/world/spare/ShotSounds.h"

#include "game/base/Pick.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

void Play(const Component& effect, const Ref<SoundSource>& source, const std::shared_ptr<Clip>& clip) {
    auto used = source ? source.Get() : effect.Find<SoundSource>();
    if (!used) return;
    used->clip = clip;
    used->Play();
}

}  // namespace

void ProjectileImpact::Describe(TypeBuilder<ProjectileImpact>& type) {
    type.Field<&ProjectileImpact::audioSource>()
        .Field<&ProjectileImpact::impactSounds>()
        .Field<&ProjectileImpact::detachFromParent>();
}

void ProjectileImpact::OnStart() {
    constexpr float LifeTime = 10;
    if (detachFromParent) Owner().SetParent(nullptr);
    if (!impactSounds.empty()) Play(*this, audioSource, Pick(impactSounds));
    Owner().DestroyAfter(LifeTime);
}

void GunEcho::Describe(TypeBuilder<GunEcho>& type) {
    type.Field<&GunEcho::audioSource>().Field<&GunEcho::longEcho>().Field<&GunEcho::shortEcho>().Method(
        "StartEcho", &GunEcho::StartEcho);
}

void GunEcho::StartEcho(int32_t shotBullets) {
    constexpr int32_t MostOfAShortOne = 25;
    // The component and the clip are parameters, not captures: a coroutine keeps its parameters,
    // but captures would be gone with the lambda when StartEcho returns.
    auto play = [](GunEcho& self, std::shared_ptr<Clip> clip) -> Routine {
        co_yield Seconds(2.5f);
        Play(self, self.audioSource, clip);
    };
    // 25 bullets still give the short echo, 26 the long one. The clip is chosen now, not after the
    // wait.
    StartRoutine(play(*this, shotBullets > MostOfAShortOne ? longEcho : shortEcho));
}

void RegisterShotSounds(TypeRegistry& types) {
    AddComponent<ProjectileImpact>(types, "Game.ProjectileImpact");
    AddComponent<GunEcho>(types, "Game.GunEcho");
}

}  // namespace Game
