/*
 * Moves and emits particles frame by frame. Play() starts with a burst, then OnFrame() ages and
 * moves what is in `shown` before LetOut() adds new particles, so these first move in the next
 * frame. Without `clear`, Stop() ends only the emission: particles in flight live out their time.
 * Move() needs `scenery`, which SceneryPart sets on enabling.
 */
#include "platform/render/Particles.h"

#include "platform/core/Clock.h"
#include "platform/core/TypeRegistry.h"
#include "platform/scene/SceneObject.h"

namespace platform {

void Particles::Range::Describe(TypeBuilder<Range>& type) { type.Field<&Range::from>().Field<&Range::to>(); }

void Particles::Describe(TypeBuilder<Particles>& type) {
    type.Field<&Particles::picture>()
        .Field<&Particles::color>()
        .Field<&Particles::isBright>()
        .Field<&Particles::playsAtOnce>()
        .Field<&Particles::isLooping>()
        .Field<&Particles::ignoresPause>()
        .Field<&Particles::duration>()
        .Field<&Particles::burst>()
        .Field<&Particles::rate>()
        .Field<&Particles::life>()
        .Field<&Particles::speed>()
        .Field<&Particles::size>()
        .Field<&Particles::turn>()
        .Field<&Particles::growth>()
        .Field<&Particles::spread>()
        .Field<&Particles::width>()
        .Field<&Particles::fall>()
        .Field<&Particles::drag>()
        .Field<&Particles::turning>()
        .Field<&Particles::hits>()
        .Method("Play", &Particles::Play);
}

void Particles::Play() {
    if (isPlaying) return;
    isPlaying = true;
    time = owed = 0;
    for (int32_t i = 0; i < burst; ++i) Add();
}

void Particles::Stop(bool clear) {
    isPlaying = false;
    if (clear) shown.clear();
}

void Particles::OnEnable() {
    SceneryPart::OnEnable();
    if (playsAtOnce) Play();
}

void Particles::OnDisable() {
    SceneryPart::OnDisable();
    Stop(true);
}

void Particles::OnFrame() {
    if (!IsAlive()) return;
    auto& clock = Clock::Current();
    auto seconds = ignoresPause ? clock.UnscaledDelta() : clock.Delta();
    // Move() only collects hits in `found`. Handlers run after this loop, so one that calls
    // Stop(true) can't change `shown` while it is being traversed.
    std::erase_if(shown, [&](Particle& particle) { return !Move(particle, seconds); });
    if (isPlaying) LetOut(seconds);
    for (auto& hit : std::exchange(found, {})) Hit.RaiseLogged("Error in a hit of a particle: ", hit);
}

void Particles::LetOut(float seconds) {
    // Without looping, only the time left in `duration` counts: at time 0.9 of 1, a frame of 0.25
    // s emits for 0.1 s. With rate 10, 0.25 s add 2.5: two particles now, 0.5 carried over.
    owed += (isLooping ? seconds : std::clamp(duration - time, 0.0f, seconds)) * rate;
    for (; owed >= 1; --owed) Add();
    time += seconds;
    if (time < duration) return;
    isPlaying = isLooping;
    if (!isLooping) return;
    // Keeps the overshoot, so that periods don't drift: 1.15 s becomes 0.15 s. A duration of 0
    // gives a burst in every frame.
    time = duration > 0 ? std::fmod(time, duration) : 0;
    for (int32_t i = 0; i < burst; ++i) Add();
}

void Particles::Add() {
    auto& owner = Owner();
    // The square root spreads directions evenly instead of crowding them around the axis: with
    // spread 20, a pick of 0.25 gives 10 degrees, not 5.
    auto away = spread * DegreesToRadians * std::sqrt(Pick({0, 1})), around = Pick({0, 2 * Pi});
    Vector3 way{std::sin(away) * std::cos(around), std::sin(away) * std::sin(around), std::cos(away)};
    auto scale = owner.Scale().x;
    Particle particle;
    particle.place =
        owner.Position() + Vector3{Pick({-1, 1}), Pick({-1, 1}), Pick({-1, 1})} * (width * scale);
    particle.velocity = owner.Rotation() * way * (Pick(speed) * scale);
    particle.life = std::max(Pick(life), 0.01f);
    particle.size = Pick(size) * scale;
    particle.turn = Pick(turn);
    particle.turnSpeed = Pick({-turning, turning});
    shown.push_back(particle);
}

bool Particles::Move(Particle& particle, float seconds) {
    particle.age += seconds;
    if (particle.age >= particle.life) return false;
    particle.turn += particle.turnSpeed * seconds;
    // The limit at 0 keeps strong drag in a long frame from reversing the flight: drag 5 and 0.25
    // s would give a factor of -0.25.
    particle.velocity =
        particle.velocity * std::max(1 - drag * seconds, 0.0f) - Vector3{0, fall * seconds, 0};
    auto step = particle.velocity * seconds;
    if (hits && scenery->FindHit) {
        auto length = step.Length();
        // The ray covers just this frame's step, so fast particles don't skip thin obstacles. A
        // zero step has no direction and would divide by zero.
        auto hit =
            length > 0 ? scenery->FindHit({particle.place, step * (1 / length), length}) : std::nullopt;
        if (hit) {
            found.push_back(*std::move(hit));
            return false;
        }
    }
    particle.place = particle.place + step;
    return true;
}

float Particles::Pick(const Range& range) {
    // Subtracting the generator's minimum makes the share run from 0 to 1, both included.
    auto share =
        static_cast<float>(chance() - chance.min()) / static_cast<float>(chance.max() - chance.min());
    return range.from + (range.to - range.from) * share;
}

void RegisterParticles(TypeRegistry& types) { AddComponent<Particles>(types, "Platform.Particles"); }

}  // namespace platform
