#pragma once

#include <vector>

#include "game/base/Static.h"
#include "platform/core/Math.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/SceneObject.h"

// Small things that scenes of the mode put on their objects. Each works alone.

namespace platform {
class Particles;
}

namespace Game {

/// Debris: first it touches nothing any more, then it is gone.
class DestroyObjects : public Component {
public:
    static void Describe(TypeBuilder<DestroyObjects>& type);
    float destroyTime = 10, disableColliderTime = 8;  ///< seconds from its start

    void DisableCollider();
    void OnStart() override;
};

/// A wheel or drum that turns by how far something moves ahead, and backwards with it.
class FakeWheel3 : public Component {
public:
    static void Describe(TypeBuilder<FakeWheel3>& type);
    Ref<SceneObject> targetObject;  ///< none: its parent
    Vector3 rotationAxis{1, 0, 0};
    float wheelRadius = 0.5f;

    void OnStart() override;
    void OnFrame() override;

private:
    Vector3 lastPosition;
};

/// Shrinks as the player comes near.
class ScaleOnProximity : public Component {
public:
    static void Describe(TypeBuilder<ScaleOnProximity>& type);
    float triggerDistance = 20;
    float targetScale = 0.5f;  ///< where the player stands

    void OnStart() override { originalScale = Owner().LocalScale(); }
    void OnFrame() override;

private:
    Vector3 originalScale{1, 1, 1};
};

/// Plays at every upgrade.
class UpgradeParticle : public Component {
public:
    static void Describe(TypeBuilder<UpgradeParticle>& type);
    Ref<Particles> particleSystem;

    void OnStart() override;
    void OnFrame() override;
};

/// Slows machines that are in its zone.
class TriggerDrag : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TriggerDrag>& type);
    float dragAmount = 3;

    void OnInside(Collider& other) override;
};

/// Tells others of who is in its zone, as if it were theirs.
class TriggerPassing : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TriggerPassing>& type);
    std::vector<Ref<SceneObject>> passingObjects;

    void OnEnter(Collider& other) override { Pass(&TouchListener::OnEnter, other); }
    void OnInside(Collider& other) override { Pass(&TouchListener::OnInside, other); }
    void OnLeave(Collider& other) override { Pass(&TouchListener::OnLeave, other); }

private:
    void Pass(void (TouchListener::*call)(Collider&), Collider& other);
};

}  // namespace Game
