#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Veltrane::Audio {
class ICoreAudioSource;
}

namespace Game {

/// Lets scenes play sounds of the SDK's audio service: one at the start, others when PlayAudio() is called.
class CoreAudioWrapper : public Component {
public:
    static void Describe(TypeBuilder<CoreAudioWrapper>& type);

    static inline Static<bool> AudioEnabled{true};

    /// Names of sounds for the start and for PlayAudio(). One of each list is chosen at random.
    std::vector<std::string> clipNamesOnStart, clipNames;
    std::shared_ptr<Veltrane::Audio::ICoreAudioSource> currentCoreAudioSource;

    /// Ignores `loop` and `volume`: the audio service has its own settings for each sound.
    void PlayAudio(std::string_view clipName, bool loop, float volume);
    void PlayAudio() { PlayOne(clipNames); }
    void StopAudio();

    void OnStart() override;

private:
    void PlayOne(const std::vector<std::string>& names);
};

}  // namespace Game
