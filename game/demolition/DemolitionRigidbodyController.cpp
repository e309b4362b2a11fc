#include "game/demolition/DemolitionRigidbodyController.h"

#include <algorithm>

#include "game/base/PlaySound.h"
#include "game/demolition/HeldBody.h"
#include "platform/core/Random.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Physics.h"

namespace Game {

void DemolitionRigidbodyController::Describe(TypeBuilder<DemolitionRigidbodyController>& type) {
    type.Field<&DemolitionRigidbodyController::OnActivationRigidbodyEvent>()
        .Field<&DemolitionRigidbodyController::relatedKinematics>()
        .Field<&DemolitionRigidbodyController::mass>()
        .Method("CheckFreeNeighbors", &DemolitionRigidbodyController::CheckFreeNeighbors)
        .Method("ActivateRigidBody", &DemolitionRigidbodyController::ActivateRigidBody)
        .Method("AddForce", &DemolitionRigidbodyController::AddForce);
}

void DemolitionRigidbodyController::OnStart() {
    if (relatedKinematics.empty()) CalculateRelatedKinematics();
}

Body& DemolitionRigidbodyController::Rigid() {
    if (!rigid) rigid = &HeldBody(Owner());
    return *rigid;
}

void DemolitionRigidbodyController::ActivateRigidBody(int demolishStep, bool activateNeighbors,
                                                      bool addActivator) {
    // Neighbours that are more than `Higher` metres above this object also loosen their own neighbours.
    constexpr float Higher = 0.3f;
    if (demolishStep <= 0 || !IsHeld()) return;
    Owner().SetParent(nullptr);
    rigid->SetKinematic(false);
    rigid->isSmooth = true;
    rigid->SetMass(mass);
    auto height = Owner().Position().y;
    for (auto& related : std::vector(relatedKinematics)) {
        if (!activateNeighbors || !IsHeldBeside(related)) continue;
        auto isAbove = related->Owner().Position().y - height > Higher;
        related->ActivateRigidBody(demolishStep - 1, isAbove, false);
    }
    PlaySound("default_hit", &Owner());
    if (addActivator && !Find<DemolitionRigidbodyActivator>()) Owner().Add<DemolitionRigidbodyActivator>();
    OnActivationRigidbodyEvent.Run();
}

void DemolitionRigidbodyController::AddForce(const Vector3& force, const Vector3& torque) {
    Rigid().Push(force * Random::Current().Unit(), PushKind::Speed);
    Rigid().Twist(torque * Random::Current().Unit(), PushKind::Speed);
}

bool DemolitionRigidbodyController::AreKinematicNeighbors() {
    return std::ranges::any_of(relatedKinematics, [this](auto& related) { return IsHeldBeside(related); });
}

void DemolitionRigidbodyController::CheckFreeNeighbors() {
    for (auto& related : std::vector(relatedKinematics)) {
        if (IsHeldBeside(related) && !related->AreKinematicNeighbors())
            related->ActivateRigidBody(1, true, false);
    }
}

void DemolitionRigidbodyController::CalculateRelatedKinematics() {
    constexpr float WithoutCollider = 5;
    auto collider = Find<Collider>();
    auto radius = collider ? collider->WorldExtent().Size().Length() / 2 : WithoutCollider;
    relatedKinematics.clear();
    for (auto other : Physics::Current().Within(Owner().Position(), radius)) {
        auto structure = other->Owner().Find<DemolitionRigidbodyController>();
        if (structure && structure != this && structure->IsHeld()) relatedKinematics.emplace_back(structure);
    }
}

static void Loosen(const SceneObject& other) {
    if (auto structure = other.Find<DemolitionRigidbodyController>())
        structure->ActivateRigidBody(1, false, false);
}

void DemolitionRigidbodyActivator::OnHit(const Hit& hit) {
    if (hit.other) Loosen(hit.other->Owner());
}
void DemolitionRigidbodyActivator::OnEnter(Collider& other) { Loosen(other.Owner()); }

void RegisterDemolitionRigidbodyController(TypeRegistry& types) {
    AddComponent<DemolitionRigidbodyController>(types, "Game.DemolitionRigidbodyController");
    AddComponent<DemolitionRigidbodyActivator>(types, "Game.DemolitionRigidbodyActivator");
}

}  // namespace Game
