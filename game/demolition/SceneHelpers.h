#pragma once

#include <vector>

#include "game/base/Static.h"
#include "platform/core/Math.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/SceneObject.h"

// Small components for scenes with demolition. They are independent of each other.

namespace platform {
class Particles;
}

namespace Game {

/// For debris: disables the collider after some time, and later destroys the object.
class DestroyObjects : public Component {
public:
    static void Describe(TypeBuilder<DestroyObjects>& type);
    float destroyTime = 10, disableColliderTime = 8;  ///< seconds after the start

    void DisableCollider();
    void OnStart() override;
};

/// Rolls a wheel or drum by the distance that an object moves forward or backward.
class FakeWheel3 : public Component {
public:
    static void Describe(TypeBuilder<FakeWheel3>& type);
    Ref<SceneObject> targetObject;  ///< the object that moves; null: the parent
    Vector3 rotationAxis{1, 0, 0};
    float wheelRadius = 0.5f;

    void OnStart() override;
    void OnFrame() override;

private:
    Vector3 lastPosition;
};

/// Shrinks its object as the player comes near.
class ScaleOnProximity : public Component {
public:
    static void Describe(TypeBuilder<ScaleOnProximity>& type);
    float triggerDistance = 20;  ///< metres from the player at which it begins to shrink
    float targetScale = 0.5f;    ///< share of its size that is left when the player reaches it

    void OnStart() override { originalScale = Owner().LocalScale(); }
    void OnFrame() override;

private:
    Vector3 originalScale{1, 1, 1};
};

/// Plays particles whenever the level of an upgrade rises.
class UpgradeParticle : public Component {
public:
    static void Describe(TypeBuilder<UpgradeParticle>& type);
    Ref<Particles> particleSystem;

    void OnStart() override;
    void OnFrame() override;
};

/// A zone that slows machines down, but not cars.
class TriggerDrag : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TriggerDrag>& type);
    /// Drag of machines in the zone. At 3, they lose 6 % of their speed in each physics step.
    float dragAmount = 3;

    void OnInside(Collider& other) override;
};

/// Passes the events of its zone on to other objects, as if the zone were theirs.
class TriggerPassing : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TriggerPassing>& type);
    std::vector<Ref<SceneObject>> passingObjects;  ///< all their TouchListeners get the events

    void OnEnter(Collider& other) override { Pass(&TouchListener::OnEnter, other); }
    void OnInside(Collider& other) override { Pass(&TouchListener::OnInside, other); }
    void OnLeave(Collider& other) override { Pass(&TouchListener::OnLeave, other); }

private:
    void Pass(void (TouchListener::*call)(Collider&), Collider& other);
};

}  // namespace Game
