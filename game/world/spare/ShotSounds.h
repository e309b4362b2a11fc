#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/sounds/SoundSource.h"

namespace Game {

class ProjectileImpact : public Component {
public:
    static void Describe(TypeBuilder<ProjectileImpact>& type);

    Ref<SoundSource> audioSource;  ///< the one beside it when not set
    std::vector<std::shared_ptr<Clip>> impactSounds;
    bool detachFromParent = false;

    void OnStart() override;
};

/// The echo of a burst between houses.
class GunEcho : public Component {
public:
    static void Describe(TypeBuilder<GunEcho>& type);

    Ref<SoundSource> audioSource;  ///< the one beside it when not set
    std::shared_ptr<Clip> longEcho, shortEcho;

    void StartEcho(int32_t shotBullets);
};

}  // namespace Game
