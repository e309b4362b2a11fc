#pragma once

#include "game/base/Static.h"
#include "platform/core/Math.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Particles;
}

namespace Game {

/// A wheel that turns by how far it moves over the ground, whichever way.
class FakeWheel2 : public Component {
public:
    static void Describe(TypeBuilder<FakeWheel2>&) {}
    void OnFrame() override;

private:
    Vector3 lastPos;
    float velocity = 0;  ///< m/s
    float v = 0;         ///< degrees rolled
};

/// Plays at every upgrade.
class UpgradeParticle : public Component {
public:
    static void Describe(TypeBuilder<UpgradeParticle>& type);
    Ref<Particles> particleSystem;

    void OnStart() override;
    void OnFrame() override;

private:
    ScopedConnection upgraded;
};

/// Slows machines that are in its zone.
class TriggerDrag : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TriggerDrag>& type);
    float dragAmount = 3;

    void OnInside(Collider& other) override;
};

/// It does nothing.
class ConstructionCompacterController : public Component {
public:
    static void Describe(TypeBuilder<ConstructionCompacterController>&) {}
};

}  // namespace Game
