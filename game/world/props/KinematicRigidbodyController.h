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

/// A prop that stands firm until it is hit by a vehicle, by an object with a LoosensProps component, or by a
/// loose prop that is at least as heavy.
class KinematicRigidbodyController : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<KinematicRigidbodyController>& type);

    AuthoredCalls OnActiveRigidBodyEvent;
    std::vector<Ref<KinematicRigidbodyController>> relatedKinematics;  ///< props that come loose with it
    WeakRef<Body> rigid;
    LayerMask activateLayerMask = 0;  ///< objects in these layers loosen it, too
    bool useOnCollisionEnter = true;
    bool unparent = false;
    /// Once this prop is loose, it also loosens props that it hits, unless they are heavier.
    bool addKinematicRigidbodyActivator = false;
    float propabilityAddKRA = 1;  ///< probability that addKinematicRigidbodyActivator takes effect
    std::vector<std::string> soundsKeysOnActivateRigidbody;
    /// Seconds after the start for which the prop is loose, so that it can settle on the ground.
    float onStartDisableKinematicTime = 0;
    bool addRigidbody = false;  ///< creates the prop's Body only when something hits it

    Body* Rigid();
    void AddRigidbody();
    void ActivateRigidBody();

    void OnStart() override;
    void OnHit(const Hit& hit) override;

private:
    bool IsLoosenedBy(const SceneObject& other);
    static Routine LetSettle(KinematicRigidbodyController& self);
};

/// Loosens props that its object hits, unless they are heavier. Props that enter a zone of the object come
/// loose even if they are heavier.
class KinematicRigidbodyActivator : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<KinematicRigidbodyActivator>&) {}
    void OnEnter(Collider& other) override;
};

}  // namespace Game
