/*
 * Plays the sound that the configuration chose for a common purpose, so that callers needn't know
 * its key. Both Play() overloads end in one lookup of the audio service per call, and Describe()
 * registers the fields by name for the type system.
 */
#include "sdk/audio/PredefinedSounds.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/core/Core.h"
#include "sdk/log/Log.h"

namespace Veltrane::Audio {

void PredefinedSound::Describe(TypeBuilder<PredefinedSound>& type) { type.Field<&PredefinedSound::key>(); }

void PredefinedSound::Play() const {
    if (key.empty()) {
        Log::Error("PredefinedSound you're trying to play is undefined in the Audio Config Node.");
        return;
    }
    // The explicit Action<>() selects the overload with a callback; a plain Play() would call
    // itself without end.
    Play(Action<>());
}

void PredefinedSound::Play(Action<> playbackEndedCallback) const {
    // Without an audio service nothing plays, and the callback is dropped without being called.
    if (auto audio = Core::GetService<IAudioService>()) audio->Play(key, std::move(playbackEndedCallback));
}

void PredefinedSounds::Describe(TypeBuilder<PredefinedSounds>& type) {
    type.Field<&PredefinedSounds::buttonClick>();
}

void RegisterPredefinedSounds(TypeRegistry& types) {
    types.AddInterface<IPredefinedSound>("Veltrane.Audio.IPredefinedSound");
    types.AddInterface<IPredefinedSounds>("Veltrane.Audio.IPredefinedSounds");
    types.Add<PredefinedSound, IPredefinedSound>("Veltrane.Audio.PredefinedSound");
    types.Add<PredefinedSounds, IPredefinedSounds>("Veltrane.Audio.PredefinedSounds");
}

}  // namespace Veltrane::Audio
