#include "game/world/sounds/Footsteps.h"

#include "game/base/GameState.h"
#include "game/base/Pick.h"
#include "game/base/SoundAt.h"
#include "game/world/city/City.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"
#include "platform/sounds/SoundSource.h"

namespace Game {
namespace {

constexpr float Near = 1, Far = 20;  // metres: full volume up to Near, silence from Far on

}  // namespace

void Footsteps::Describe(TypeBuilder<Footsteps>& type) {
    type.Field<&Footsteps::LandingAudioClip>()
        .Field<&Footsteps::FootstepAudioClips>()
        .Field<&Footsteps::wetFootstepClip>()
        .Field<&Footsteps::FootstepAudioVolume>()
        .Method("OnFootstep", &Footsteps::OnFootstep)
        .Method("OnLand", &Footsteps::OnLand);
}

void Footsteps::OnFootstep(const AnimationEvent& event) {
    if (FootstepAudioClips.empty() || !IsHeard(event)) return;
    auto foot = Owner().Position();
    auto isWet = wetFootstepClip && foot.y < City::WaterAt(foot);
    PlayClipAt(isWet ? wetFootstepClip : Pick(FootstepAudioClips), Center(), FootstepAudioVolume, Near, Far);
}

void Footsteps::OnLand(const AnimationEvent& event) {
    if (IsHeard(event)) PlayClipAt(LandingAudioClip, Center(), FootstepAudioVolume, Near, Far);
}

/// Skips characters that are too far away to be heard: many people walk in the city at the same time.
bool Footsteps::IsHeard(const AnimationEvent& event) const {
    if (event.weight <= 0.5f) return false;
    auto isNear = (Audio::Current().listener.position - Owner().Position()).Length() < Far;
    return isNear && GameState::AudioEnabled;
}

Vector3 Footsteps::Center() const {
    return _controller ? Owner().ToWorld().Apply(_controller->center) : Owner().Position();
}

void Footsteps::PlayClipAt(const std::shared_ptr<Clip>& clip, const Vector3& position, float volume,
                           float minDistance, float maxDistance) {
    auto step = MakeSoundAt("FootstepAudio", clip, position, volume, minDistance, maxDistance);
    if (step) step->SetParent(&Owner());
}

void RegisterFootsteps(TypeRegistry& types) { AddComponent<Footsteps>(types, "Game.Footsteps"); }

}  // namespace Game
