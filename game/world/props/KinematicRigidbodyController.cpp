#include "game/world/props/KinematicRigidbodyController.h"

#include "game/base/LayerMasks.h"
#include "game/base/LoosensProps.h"
#include "game/base/PlaySound.h"
#include "platform/core/Random.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Body.h"

namespace Game {

void KinematicRigidbodyController::Describe(TypeBuilder<KinematicRigidbodyController>& type) {
    using T = KinematicRigidbodyController;
    type.Field<&T::OnActiveRigidBodyEvent>()
        .Field<&T::relatedKinematics>()
        .Field<&T::activateLayerMask>()
        .Field<&T::useOnCollisionEnter>()
        .Field<&T::unparent>()
        .Field<&T::addKinematicRigidbodyActivator>()
        .Field<&T::propabilityAddKRA>()
        .Field<&T::soundsKeysOnActivateRigidbody>()
        .Field<&T::onStartDisableKinematicTime>()
        .Field<&T::addRigidbody>()
        .Method("ActivateRigidBody", &T::ActivateRigidBody)
        .Method("AddRigidbody", &T::AddRigidbody);
}

Body* KinematicRigidbodyController::Rigid() {
    if (!rigid) rigid = Find<Body>();
    return rigid;
}

void KinematicRigidbodyController::OnStart() { StartRoutine(LetSettle(*this)); }

Routine KinematicRigidbodyController::LetSettle(KinematicRigidbodyController& self) {
    co_yield EndOfFrame();
    if (self.onStartDisableKinematicTime <= 0 || !self.Rigid()) co_return;
    self.rigid->SetKinematic(false);
    co_yield Seconds(self.onStartDisableKinematicTime);
    if (self.rigid) self.rigid->SetKinematic(true);
}

void KinematicRigidbodyController::OnHit(const Hit& hit) {
    if (!useOnCollisionEnter) return;
    AddRigidbody();
    auto body = hit.other->AttachedTo();
    if (IsLoosenedBy(body ? body->Owner() : hit.other->Owner())) ActivateRigidBody();
}

bool KinematicRigidbodyController::IsLoosenedBy(const SceneObject& other) {
    auto isVehicle =
        other.Tag() == "Wheel" || other.Tag() == "Vehicle" || other.Layer() == Layers::ByName("Vehicle");
    if (isVehicle || IsOn(activateLayerMask, other)) return true;
    if (other.Find<LoosensProps>()) return true;
    auto body = other.Find<Body>();
    return other.Find<KinematicRigidbodyActivator>() && body && Rigid() && body->Mass() >= rigid->Mass();
}

void KinematicRigidbodyController::AddRigidbody() {
    constexpr float Mass = 10;
    if (!addRigidbody || Rigid()) return;
    rigid = Owner().Add<Body>();
    rigid->SetKinematic(true);
    rigid->SetMass(Mass);
}

/// Loosens this prop and all related ones. Props that are already loose are skipped, so that this ends even
/// if props are related in a circle.
void KinematicRigidbodyController::ActivateRigidBody() {
    if (!Rigid() || !rigid->IsKinematic()) return;
    rigid->SetKinematic(false);
    for (auto& related : std::vector(relatedKinematics)) {
        if (related) related->ActivateRigidBody();
    }
    if (unparent) Owner().SetParent(nullptr);
    if (addKinematicRigidbodyActivator && Random::Current().Unit() <= propabilityAddKRA)
        Owner().Add<KinematicRigidbodyActivator>();
    for (auto& key : soundsKeysOnActivateRigidbody) PlaySound(key, &Owner());
    OnActiveRigidBodyEvent.Run();
}

void KinematicRigidbodyActivator::OnEnter(Collider& other) {
    if (auto prop = other.Owner().Find<KinematicRigidbodyController>()) prop->ActivateRigidBody();
}

void RegisterKinematicRigidbodyController(TypeRegistry& types) {
    AddComponent<KinematicRigidbodyController>(types, "Game.KinematicRigidbodyController");
    AddComponent<KinematicRigidbodyActivator>(types, "Game.KinematicRigidbodyActivator");
}

}  // namespace Game
