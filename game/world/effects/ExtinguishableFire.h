#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Particles;
}

namespace Game {

/// A fire that water puts out. After a while it burns again.
class ExtinguishableFire : public Component {
public:
    static void Describe(TypeBuilder<ExtinguishableFire>& type);

    Ref<Particles> fireParticleSystem, smokeParticleSystem;
    bool m_isExtinguished = false;  ///< also while it still grows

    void Extinguish();

    void OnEnable() override;

private:
    static constexpr float m_FireStartingTime = 2;  ///< seconds
    void SetFireSize(float size);
    static Routine StartFire(ExtinguishableFire& self);
    static Routine PutOut(ExtinguishableFire& self);
};

/// Water: its particles put out the fires that they reach.
class ParticleCollision : public Component {
public:
    static void Describe(TypeBuilder<ParticleCollision>&) {}

    WeakRef<Particles> m_ParticleSystem;

    void OnStart() override;
};

}  // namespace Game
