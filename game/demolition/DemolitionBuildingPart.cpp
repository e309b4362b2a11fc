#include "game/demolition/DemolitionBuildingPart.h"

#include <algorithm>
#include <cmath>

#include "game/demolition/DemolitionBuilding.h"
#include "game/demolition/HeldBody.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Physics.h"

namespace Game {

namespace {

/// Whether `holder` supports `other`, a part that CalculateNeighbors() has found around it. The two must
/// almost touch. Above the foundations, `other` must not be much lower than `holder`: otherwise bricks would
/// stay up without the wall below them.
bool CanHold(const Extent& holder, const Extent& other, float ground) {
    // Metres. `Gap` is allowed between the sides of the colliders, which may be narrower than the meshes.
    // `Lower` is how much lower than the holder a supported part may be.
    constexpr float Gap = 0.65f, Lower = 0.4f;
    auto apart = other.Center() - holder.Center(), reach = (other.Size() + holder.Size()) * 0.5f;
    if (std::abs(apart.x) > reach.x + Gap || std::abs(apart.z) > reach.z + Gap) return false;
    return other.lower.y < ground || other.lower.y > holder.lower.y - Lower;
}

}  // namespace

void DemolitionBuildingPart::Describe(TypeBuilder<DemolitionBuildingPart>& type) {
    type.Field<&DemolitionBuildingPart::destroyAfterActivation>()
        .Method("DisablePart", &DemolitionBuildingPart::DisablePart)
        .Method("Free", &DemolitionBuildingPart::Free)
        .Method("ActivateRigidBody", &DemolitionBuildingPart::ActivateRigidBody)
        .Method("Hit", [](DemolitionBuildingPart& part, float dmg) { part.Hit(nullptr, dmg); });
}

Body& DemolitionBuildingPart::Rigid() {
    if (!rigid) rigid = &HeldBody(Owner());
    return *rigid;
}

void DemolitionBuildingPart::InitializePart() {
    Rigid().isSmooth = false;
    CalculateNeighbors();
}

void DemolitionBuildingPart::CalculateNeighbors() {
    constexpr float Reach = 0.9f, WithoutCollider = 5;
    auto collider = Find<Collider>();
    auto radius = collider ? collider->WorldExtent().Size().Length() / 2 * Reach : WithoutCollider;
    auto house = demolitionChunk ? demolitionChunk->building.Get() : nullptr;
    auto ground = house ? house->Owner().Position().y + house->foundationsPosY : 0;
    neighboringParts.clear();
    for (auto other : Physics::Current().Within(Owner().Position(), radius)) {
        auto part = other->Owner().Find<DemolitionBuildingPart>();
        if (!part || part == this || !part->IsStanding()) continue;
        if (!collider || CanHold(collider->WorldExtent(), other->WorldExtent(), ground))
            neighboringParts.emplace_back(part);
    }
}

void DemolitionBuildingPart::ActivateRigidBody() {
    if (rigidBodyActivated || !IsStanding()) return;
    Owner().SetParent(nullptr);
    rigid->SetKinematic(false);
    rigidBodyActivated = true;
    if (demolitionChunk && demolitionChunk->building) demolitionChunk->building->Loosen(*this);
    constexpr float Lies = 6, Sinks = 4;
    if (destroyAfterActivation) vanishing = StartRoutine(Vanish(*this, Lies, Sinks));
}

void DemolitionBuildingPart::Hit(const DemolitionVehicleController* vehicle, float dmg) {
    auto house = demolitionChunk ? demolitionChunk->building.Get() : nullptr;
    if (!house || !IsStanding()) return;
    if (house->IsDemolitionEnabled) {
        demolitionChunk->Hit(*this, vehicle, dmg);
    } else {
        house->Refuse(Owner().Position());
    }
}

void DemolitionBuildingPart::Free() {
    if (demolitionChunk) demolitionChunk->Free(*this);
}

void DemolitionBuildingPart::DisablePart() {
    constexpr float Lies = 3, Sinks = 5;
    if (!vanishing && Owner().IsActive()) vanishing = StartRoutine(Vanish(*this, Lies, Sinks));
}

void DemolitionBuildingPart::Crumble() {
    constexpr float Sinks = 3;
    Sink();
    if (demolitionChunk && demolitionChunk->building) demolitionChunk->building->ShowHit(Owner().Position());
    if (!vanishing) vanishing = StartRoutine(Vanish(*this, 0, Sinks));
}

Routine DemolitionBuildingPart::Vanish(DemolitionBuildingPart& part, float lies, float sinks) {
    co_yield Seconds(lies);
    part.Sink();
    co_yield Seconds(sinks);
    part.Owner().SetActive(false);
}

/// Switches the collider off, so that the part sinks into the ground. The high drag slows it down to half a
/// metre per second.
void DemolitionBuildingPart::Sink() {
    constexpr float Syrup = 20;
    if (auto collider = Find<Collider>()) collider->SetEnabled(false);
    Rigid().SetEnabled(true);
    rigid->drag = Syrup;
    rigid->SetTurning({});
}

void RegisterDemolitionBuildingPart(TypeRegistry& types) {
    AddComponent<DemolitionBuildingPart>(types, "Game.DemolitionBuildingPart");
}

}  // namespace Game
