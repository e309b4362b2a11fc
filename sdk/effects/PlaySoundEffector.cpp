/*
 * Starts the sound named in the data through the audio service and holds on to it until Stop().
 */
#include "sdk/effects/PlaySoundEffector.h"

#include "sdk/audio/IAudioService.h"
#include "sdk/core/Core.h"

namespace Veltrane::Effects {

bool PlaySoundEffector::Play() {
    if (Data().SoundKey().empty()) {
        Log::Error("Audio key is not filled");
        return false;
    }
    // Without an audio service this still returns true, so the call isn't repeated in each frame.
    sound = Core::Audio ? Core::Audio->Play(Data().SoundKey()) : nullptr;
    return true;
}

void PlaySoundEffector::Stop() {
    if (sound && sound->IsPlaying()) sound->Stop();
    sound = nullptr;
}

void RegisterPlaySoundEffector(TypeRegistry& types) {
    AddComponent<PlaySoundEffector, Effector>(types, "Veltrane.Effects.PlaySoundEffector");
}

}  // namespace Veltrane::Effects
