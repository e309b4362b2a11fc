#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/sounds/SoundSource.h"

namespace Game {

/// The place where a projectile has hit. Plays a random sound, except on vehicles, which have their own.
/// Destroys its object after 10 seconds.
class ProjectileImpact : public Component {
public:
    static void Describe(TypeBuilder<ProjectileImpact>& type);

    Ref<SoundSource> audioSource;  ///< if null, the SoundSource on the same object
    std::vector<std::shared_ptr<Clip>> impactSounds;
    bool detachFromParent = false;

    void OnStart() override;
};

}  // namespace Game
