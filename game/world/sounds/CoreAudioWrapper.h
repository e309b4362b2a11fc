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

/// Sounds of the audio service for a scene's author: one at the start, others by calls.
class CoreAudioWrapper : public Component {
public:
    static void Describe(TypeBuilder<CoreAudioWrapper>& type);

    static inline Static<bool> AudioEnabled{true};

    std::vector<std::string> clipNamesOnStart, clipNames;
    std::shared_ptr<Veltrane::Audio::ICoreAudioSource> currentCoreAudioSource;

    /// The sound's own settings say whether it loops and how loud it is.
    void PlayAudio(std::string_view clipName, bool loop, float volume);
    void PlayAudio() { PlayOne(clipNames); }
    void StopAudio();

    void OnStart() override;

private:
    void PlayOne(const std::vector<std::string>& names);
};

}  // namespace Game
