#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Particles;
}

namespace Game {

/// A fire that water can put out. Some seconds later it starts again.
class ExtinguishableFire : public Component {
public:
    static void Describe(TypeBuilder<ExtinguishableFire>& type);

    Ref<Particles> fireParticleSystem, smokeParticleSystem;
    bool m_isExtinguished = false;  ///< also true while the fire is still growing

    void Extinguish();

    void OnEnable() override;

private:
    static constexpr float m_FireStartingTime = 2;  ///< seconds in which the fire grows or shrinks
    void SetFireSize(float size);
    static Routine StartFire(ExtinguishableFire& self);
    static Routine PutOut(ExtinguishableFire& self);
};

/// Makes the Particles on its object put out each ExtinguishableFire that they hit, like water.
class ParticleCollision : public Component {
public:
    static void Describe(TypeBuilder<ParticleCollision>&) {}

    WeakRef<Particles> m_ParticleSystem;

    void OnStart() override;
};

}  // namespace Game
