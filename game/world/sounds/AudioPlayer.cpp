#include "game/world/sounds/AudioPlayer.h"

#include "platform/core/TypeSource.h"
#include "platform/sounds/SoundSource.h"

namespace Game {

namespace {

Routine PlayLater(SoundSource& source, float delay) {
    co_yield Seconds(delay);
    source.Play();
}

}  // namespace

void AudioEntity::Describe(TypeBuilder<AudioEntity>& type) {
    type.Field<&AudioEntity::clip>()
        .Field<&AudioEntity::delay>()
        .Field<&AudioEntity::loop>()
        .Field<&AudioEntity::audio3D>()
        .Field<&AudioEntity::volume>();
}

void AudioEntity::Play(SceneObject& parent) {
    if (!audioSource) {
        audioSource = parent.Add<SoundSource>();
        audioSource->clip = clip;
        audioSource->loops = loop;
        if (audio3D) {
            audioSource->spatial = 1;
            audioSource->falloff = Falloff::Straight;
            audioSource->nearDistance = 1;
            audioSource->farDistance = 40;
            audioSource->doppler = 0;
        }
    }
    if (volume >= 0) audioSource->volume = volume;
    audioSource->Stop();
    audioSource->StopAllRoutines();
    if (delay > 0) {
        audioSource->StartRoutine(PlayLater(*audioSource, delay));
    } else {
        audioSource->Play();
    }
}

void AudioEntity::Stop() const {
    if (!audioSource) return;
    audioSource->StopAllRoutines();
    audioSource->Stop();
}

void AudioPlayer::Describe(TypeBuilder<AudioPlayer>& type) {
    type.Field<&AudioPlayer::audioEntity>().Field<&AudioPlayer::playAutomatically>().Method(
        "PlayAudio", &AudioPlayer::PlayAudio);
}

void AudioPlayer::OnEnable() {
    if (playAutomatically) PlayAudio();
}

void RegisterAudioPlayer(TypeRegistry& types) {
    types.Add<AudioEntity>("Game.AudioEntity");
    AddComponent<AudioPlayer>(types, "Game.AudioPlayer");
}

}  // namespace Game
