/*
 * Switches off collisions between the wheel and certain objects, one pair of colliders at a time,
 * when they touch.
 */
#include "game/world/spare/VehicleWheel.h"

#include "platform/physics/Physics.h"

namespace Game {

void VehicleWheel::OnTouching(Collider& other) {
    constexpr int PassesThrough = 1, Player = 6;
    auto& object = other.Owner();
    // Layer 1 is enough by itself; on layer 6 the tag must match too.
    if (object.Layer() != PassesThrough && !(object.Layer() == Player && object.Tag() == "Player")) return;
    if (auto own = Find<Collider>()) Physics::Current().Ignore(*own, other);
}

void RegisterVehicleWheel(TypeRegistry& types) { AddComponent<VehicleWheel>(types, "Game.VehicleWheel"); }

}  // namespace Game
