#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterAudioPlayer, RegisterCoreAudioWrapper, RegisterFootsteps, RegisterMusic;

void RegisterSoundsTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterAudioPlayer, RegisterCoreAudioWrapper, RegisterFootsteps, RegisterMusic});
}

}  // namespace Game
