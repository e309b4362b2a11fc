#include "game/demolition/DemolitionVehicleController.h"

#include <algorithm>
#include <cmath>

#include "game/demolition/DemolitionBuildingPart.h"
#include "game/demolition/DemolitionRigidbodyController.h"
#include "game/money/UpgradeController.h"
#include "game/world/people/AttackType.h"
#include "game/world/people/Health.h"
#include "game/world/vehicles/TowTruck.h"
#include "game/world/vehicles/VehicleController.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Physics.h"
#include "platform/scene/World.h"

namespace Game {

void DemolitionVehicleController::Describe(TypeBuilder<DemolitionVehicleController>& type) {
    type.Field<&DemolitionVehicleController::baseDps>()
        .Field<&DemolitionVehicleController::hitInterval>()
        .Field<&DemolitionVehicleController::allowBuildingDemolition>()
        .Method("Collision", [](DemolitionVehicleController& vehicle, const Ref<SceneObject>& other) {
            if (other) vehicle.Collision(*other);
        });
}

void DemolitionVehicleController::OnCreate() {
    rigidbody = Owner().FindUpward<Body>();
    engine = Owner().FindUpward<VehicleController>();
    towTruck = Owner().FindUpward<TowTruck>();
}

void DemolitionVehicleController::OnStep() {
    constexpr float Crawling = 0.5f;  // m/s; a machine that tries to move but stays slower is held up
    auto wantsToMove = engine && (engine->input.throttle > 0 || engine->input.brakes > 0);
    auto isHeld = wantsToMove && std::abs(engine->Speed()) < Crawling;
    heldFor = isHeld ? heldFor + Clock::FixedStep() : 0;
}

void DemolitionVehicleController::OnTouching(Collider& other) {
    // Seconds. A machine counts as jammed when it has tried to move for `Jammed`, but couldn't. After
    // `Patience`, the loose parts that it touches crumble, one every `Pause`.
    constexpr float Jammed = 0.2f, Patience = 0.8f, Pause = 0.1f;
    Collision(other.Owner());
    if (heldFor < Jammed) return;
    auto part = other.Owner().Find<DemolitionBuildingPart>();
    auto body = other.AttachedTo();  // null for rubble that lies still, see LooseParts
    if (part ? part->IsStanding() : !body || body->IsKinematic()) return;
    auto now = World().Time().Time();
    if (pressing.IsDue(now, hitInterval)) Press(other);
    if (part && heldFor >= Patience && crumbling.IsDue(now, Pause)) part->Crumble();
}

/// Damages everything that a piece of jammed rubble touches. Otherwise rubble in front of a wall would
/// protect it.
void DemolitionVehicleController::Press(const Collider& loose) {
    constexpr float Gap = 0.15f;  // metres; whatever is this near to the rubble counts as touched
    auto around = loose.WorldExtent();
    auto size = around.Size() + Vector3{Gap, Gap, Gap} * 2;
    for (auto touched : Physics::Current().WithinBox(around.Center(), size, {})) Collision(touched->Owner());
}

void DemolitionVehicleController::OnHit(const Hit& hit) {
    if (hit.other) Collision(hit.other->Owner());
}

void DemolitionVehicleController::Collision(SceneObject& other) {
    if (auto structure = other.Find<DemolitionRigidbodyController>())
        structure->ActivateRigidBody(1, true, false);
    auto part = allowBuildingDemolition ? other.Find<DemolitionBuildingPart>() : nullptr;
    if (!part || !part->IsStanding() || !hitTime.IsDue(World().Time().Time(), hitInterval)) return;
    part->Hit(this, Damage());
    if (towTruck && !part->IsStanding()) towTruck->isDemolishing = true;
}

float DemolitionVehicleController::Damage() const {
    auto upgrades = UpgradeController::Instance->Get();
    auto engine = upgrades ? upgrades->GetUpgradeValue("engine") : 0;
    // The collision may already have stopped the machine. Then its speed before the collision is used.
    auto speed =
        rigidbody ? std::max(rigidbody->Velocity().Length(), rigidbody->VelocityBefore().Length()) : 0;
    auto kmh = speed * 3.6f;
    return (baseDps + engine) * Clock::FixedStep() * std::clamp(kmh * 0.25f, 1.0f, 5.0f);
}

void VehicleCollisions::OnHit(const Hit& hit) {
    constexpr float Damage = 5;
    if (!hit.other || hit.other->Owner().Layer() != Layers::ByName("Bot")) return;
    if (auto health = hit.other->Owner().Find<Health>())
        health->TakeDamage(Damage, AttackType::Car, {}, false);
}

void RegisterDemolitionVehicleController(TypeRegistry& types) {
    AddComponent<DemolitionVehicleController>(types, "Game.DemolitionVehicleController");
    AddComponent<VehicleCollisions>(types, "Game.VehicleCollisions");
}

}  // namespace Game
