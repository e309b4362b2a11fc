#include "game/world/people/PlaySound.h"

#include "sdk/core/Core.h"

namespace Game {

void PlaySound(std::string_view key, SceneObject* at) {
    (void)key, (void)at;  // SOUND
}

}  // namespace Game
