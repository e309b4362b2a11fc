#include "game/base/PlaySound.h"

#include "sdk/audio/IAudioService.h"
#include "sdk/core/Core.h"

namespace Game {

void PlaySound(std::string_view key, SceneObject* at) {
    if (!Core::Audio) return;
    if (at) {
        Core::Audio->Play(key, at);
    } else {
        Core::Audio->Play(key);
    }
}

void PlayClick() {
    if (Core::Audio) Core::Audio->PredefinedSounds().ButtonClick().Play();
}

}  // namespace Game
