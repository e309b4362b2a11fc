#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/sounds/SoundSource.h"

namespace Game {

/// The place where a projectile has hit. Plays a random sound, and destroys its object after 10 seconds.
class ProjectileImpact : public Component {
public:
    static void Describe(TypeBuilder<ProjectileImpact>& type);

    Ref<SoundSource> audioSource;  ///< if null, the SoundSource on the same object
    std::vector<std::shared_ptr<Clip>> impactSounds;
    bool detachFromParent = false;

    void OnStart() override;
};

/// Plays the echo of a burst of shots, some seconds later.
class GunEcho : public Component {
public:
    static void Describe(TypeBuilder<GunEcho>& type);

    Ref<SoundSource> audioSource;  ///< if null, the SoundSource on the same object
    std::shared_ptr<Clip> longEcho, shortEcho;

    void StartEcho(int32_t shotBullets);
};

}  // namespace Game
