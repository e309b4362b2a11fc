#include "sdk/audio/AudioCommands.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/core/Core.h"
#include "sdk/log/EventMethodAttribute.h"

namespace Veltrane::Audio {

void SoundParameter::Describe(TypeBuilder<SoundParameter>& type) {
    type.Field<&SoundParameter::soundKey>(FormerName{"audioKey"})
        .FormerlyKnownAs("Veltrane.Audio.AudioParam");
}

void AudioCommands::Describe(TypeBuilder<AudioCommands>& type) {
    type.Method("Play", &AudioCommands::Play, Events::EventMethodAttribute())
        .Method("PlayPredefinedButtonSound", &AudioCommands::PlayPredefinedButtonSound,
                Events::EventMethodAttribute());
}

void AudioCommands::Play(Ref<SoundParameter> soundParameter) {
    auto audio = Core::GetService<IAudioService>();
    if (audio && soundParameter) audio->Play(soundParameter->soundKey);
}

void AudioCommands::PlayPredefinedButtonSound() {
    if (auto audio = Core::GetService<IAudioService>()) audio->PredefinedSounds().ButtonClick().Play();
}

void RegisterAudioCommands(TypeRegistry& types) {
    AddComponent<SoundParameter, Events::EventParameterComponent>(types, "Veltrane.Audio.SoundParameter");
    types.Add<AudioCommands>("Veltrane.Audio.AudioCommands");
}

}  // namespace Veltrane::Audio
