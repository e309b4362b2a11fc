#pragma once

#include <vector>

#include "game/base/LoosensProps.h"
#include "game/base/Namespaces.h"
#include "platform/physics/Body.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// An object that stands still until a machine touches it, for example a fence, a sign or a shed. Then it
/// comes loose and can fall.
class DemolitionRigidbodyController : public Component {
public:
    static void Describe(TypeBuilder<DemolitionRigidbodyController>& type);

    AuthoredCalls OnActivationRigidbodyEvent;
    /// Neighbouring objects of this kind. If empty, OnStart() looks for them.
    std::vector<Ref<DemolitionRigidbodyController>> relatedKinematics;
    float mass = 50;  ///< kg, once it is loose

    Body& Rigid();
    bool IsHeld() { return Rigid().IsKinematic(); }
    /// Makes the object loose. With `activateNeighbors`, its neighbours come loose, too, if `demolishStep` is
    /// at least 2. Each neighbour gets a `demolishStep` that is lower by 1, and 0 has no effect. With
    /// `addActivator`, objects that this one hits later also come loose.
    void ActivateRigidBody(int demolishStep, bool activateNeighbors, bool addActivator);
    /// Adds a random share of `force` to the velocity (m/s), and of `torque` to the rotation.
    void AddForce(const Vector3& force, const Vector3& torque);
    bool AreKinematicNeighbors();
    void CheckFreeNeighbors();  ///< loosens neighbours that have no other standing neighbour
    void CalculateRelatedKinematics();

    void OnStart() override;

private:
    bool IsHeldBeside(const Ref<DemolitionRigidbodyController>& related) const {
        return related && related.Get() != this && related->IsHeld();
    }
    Ref<Body> rigid;
};

/// For an object that has come loose: the objects it hits come loose, too.
class DemolitionRigidbodyActivator : public Component, public TouchListener, public LoosensProps {
public:
    static void Describe(TypeBuilder<DemolitionRigidbodyActivator>&) {}
    void OnHit(const Hit& hit) override;
    void OnEnter(Collider& other) override;
};

}  // namespace Game
