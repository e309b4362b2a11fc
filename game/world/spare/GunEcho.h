#pragma once

#include "game/base/Namespaces.h"
#include "platform/sounds/SoundSource.h"

namespace Game {

/// Plays the echo of a burst of shots, some seconds later.
class GunEcho : public Component {
public:
    static void Describe(TypeBuilder<GunEcho>& type);

    Ref<SoundSource> audioSource;  ///< if null, the SoundSource on the same object
    std::shared_ptr<Clip> longEcho, shortEcho;

    void StartEcho(int32_t shotBullets);
};

}  // namespace Game
