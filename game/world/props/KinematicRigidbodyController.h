#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Layers.h"

namespace platform {
class Body;
}

namespace Game {

/// A prop that stands still until something heavy runs into it, or something that loosens props.
class KinematicRigidbodyController : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<KinematicRigidbodyController>& type);

    AuthoredCalls OnActiveRigidBodyEvent;
    std::vector<Ref<KinematicRigidbodyController>> relatedKinematics;  ///< that come loose with it
    WeakRef<Body> rigid;
    LayerMask activateLayerMask = 0;
    bool useOnCollisionEnter = true;
    bool unparent = false;
    bool addKinematicRigidbodyActivator = false;
    float propabilityAddKRA = 1;
    std::vector<std::string> soundsKeysOnActivateRigidbody;
    float onStartDisableKinematicTime = 0;  ///< seconds in which it may settle at first
    bool addRigidbody = false;              ///< it gets a body only when it is touched

    Body* Rigid();
    void AddRigidbody();
    void ActivateRigidBody();

    void OnStart() override;
    void OnHit(const Hit& hit) override;

private:
    bool IsLoosenedBy(const SceneObject& other);
    static Routine LetSettle(KinematicRigidbodyController& self);
};

/// Loosens the props that it touches.
class KinematicRigidbodyActivator : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<KinematicRigidbodyActivator>&) {}
    void OnEnter(Collider& other) override;
};

}  // namespace Game
