#include "sdk/effects/PlaySoundEffector.h"

#include "sdk/core/Core.h"

namespace Veltrane::Effects {

bool PlaySoundEffector::Play() {
    if (Data().SoundKey().empty()) {
        Log::Error("Audio key is not filled");
        return false;
    }
    sound = nullptr;  // until there is an audio service
    return true;
}

void PlaySoundEffector::Stop() { sound = nullptr; }

void RegisterPlaySoundEffector(TypeRegistry& types) {
    AddComponent<PlaySoundEffector, Effector>(types, "Veltrane.Effects.PlaySoundEffector");
}

}  // namespace Veltrane::Effects
