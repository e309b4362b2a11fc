#include "game/world/weapons/Blast.h"

#include <algorithm>
#include <vector>

#include "game/base/Alarm.h"
#include "game/base/Smoothing.h"
#include "game/world/people/Health.h"
#include "game/world/props/KinematicRigidbodyController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/weapons/ExplosiveObject.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Physics.h"

namespace Game {

void Blast::Describe(TypeBuilder<Blast>& type) {
    type.Field<&Blast::radius>().Method("GoOff", &Blast::GoOff);
}

void Blast::OnHit(const Hit& hit) {
    constexpr float Hard = 6;  // m/s
    auto explosive = Find<ExplosiveObject>();
    auto isVehicle = hit.other->Owner().Layer() == Layers::ByName("Vehicles");
    if (explosive && isVehicle && hit.speed.Length() > Hard) explosive->TakeDamage(explosive->currentHealth);
}

void Blast::GoOff() {
    Alarm::OnRaisedEvent.Raise(Owner().Position());
    std::vector<Ref<SceneObject>> reached;  // each person and vehicle once, however many colliders it has
    for (auto collider : Physics::Current().Within(Owner().Position(), radius)) {
        auto person = collider->Owner().FindUpward<Health>();
        auto body = collider->AttachedTo();
        Ref<SceneObject> whole = person ? &person->Owner() : body ? &body->Owner() : &collider->Owner();
        if (std::ranges::find(reached, whole) == reached.end()) reached.push_back(whole);
    }
    for (auto& object : reached) {
        if (object) Reach(*object);
    }
}

static Routine SetOff(WeakRef<ExplosiveObject> next) {
    co_yield Seconds(0.25f);
    if (next && !next->isExploded) next->TakeDamage(next->currentHealth);
}

void Blast::Reach(SceneObject& object) {
    // The damage at the centre. It falls to 0 at the radius.
    constexpr float ToPeople = 150, ToVehicles = 40;
    constexpr float Speed = 10, Lift = 2;  // m/s and metres, see Body::PushAway()
    constexpr float Heavy = 800;           // kg; what is heavier gets less speed
    auto way = object.Position() - Owner().Position();
    auto strength = Share(1 - way.Length() / radius);
    // Ignore objects whose middle is outside the radius. Harmed() would make the driver of an undamaged
    // traffic car flee.
    if (strength == 0) return;
    if (auto person = object.Find<Health>()) {
        if (person->playerInteraction && person->playerInteraction->ride.IsOn()) return;
        constexpr int32_t AsFromACar = 1;
        auto flight = Normalized(way + Vector3{0, Lift, 0}) * (Speed * strength);
        // FallFromVehicle() would move somebody who already flies or lies back to where his fall began.
        if (person->IsStanding()) person->FallFromVehicle(AsFromACar, flight);
        return person->TakeDamage(ToPeople * strength, AttackType::Exploded, {}, false);
    }
    if (auto next = object.Find<ExplosiveObject>()) StartRoutine(SetOff(next));
    if (auto prop = object.Find<KinematicRigidbodyController>()) prop->ActivateRigidBody();
    auto vehicle = VehicleHealth::Harmed(object);
    auto body = vehicle ? vehicle->Find<Body>() : object.Find<Body>();
    if (body) body->PushAway(Owner().Position(), radius, Speed * std::min(1.0f, Heavy / body->Mass()), Lift);
    if (vehicle) vehicle->TakeDamage(static_cast<int32_t>(ToVehicles * strength), false, false, strength);
}

void RegisterBlast(TypeRegistry& types) { AddComponent<Blast>(types, "Game.Blast"); }

}  // namespace Game
