#pragma once

#include <vector>

#include "game/base/LoosensProps.h"
#include "game/base/Namespaces.h"
#include "platform/physics/Body.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// A fence, a sign, a shed: held until a machine touches it, then it is loose.
class DemolitionRigidbodyController : public Component {
public:
    static void Describe(TypeBuilder<DemolitionRigidbodyController>& type);

    AuthoredCalls OnActivationRigidbodyEvent;
    /// That touch it at first; none: found as it starts.
    std::vector<Ref<DemolitionRigidbodyController>> relatedKinematics;
    float mass = 50;  ///< kg, once it is loose

    Body& Rigid();
    bool IsHeld() { return Rigid().IsKinematic(); }
    void ActivateRigidBody(int demolishStep, bool activateNeighbors, bool addActivator);
    void AddForce(const Vector3& force, const Vector3& torque);  ///< a random share of each, as speeds
    bool AreKinematicNeighbors();
    void CheckFreeNeighbors();  ///< lets those go that nothing else holds
    void CalculateRelatedKinematics();

    void OnStart() override;

private:
    bool IsHeldBeside(const Ref<DemolitionRigidbodyController>& related) const {
        return related && related.Get() != this && related->IsHeld();
    }
    Ref<Body> rigid;
};

/// Passes on the blow: what it touches comes loose, too.
class DemolitionRigidbodyActivator : public Component, public TouchListener, public LoosensProps {
public:
    static void Describe(TypeBuilder<DemolitionRigidbodyActivator>&) {}
    void OnHit(const Hit& hit) override;
    void OnEnter(Collider& other) override;
};

}  // namespace Game
