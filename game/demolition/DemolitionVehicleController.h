#pragma once

#include "game/base/LoosensProps.h"
#include "game/base/Namespaces.h"
#include "game/demolition/Pace.h"
#include "platform/physics/Body.h"
#include "platform/physics/TouchListener.h"

namespace Game {

class TowTruck;
class VehicleController;

/// For machines that demolish houses: damages the parts that the machine touches, more at higher speed. When
/// loose rubble jams the machine, it also damages what the rubble is pressed against. If this doesn't help,
/// the rubble crumbles.
class DemolitionVehicleController : public Component, public TouchListener, public LoosensProps {
public:
    static void Describe(TypeBuilder<DemolitionVehicleController>& type);

    float baseDps = 0.1f;
    float hitInterval = 0.1f;  ///< seconds between two hits
    bool allowBuildingDemolition = true;

    void Collision(SceneObject& other);

    void OnCreate() override;
    void OnStep() override;
    void OnHit(const Hit& hit) override;
    void OnTouching(Collider& other) override;
    void OnEnter(Collider& other) override { Collision(other.Owner()); }
    void OnInside(Collider& other) override { Collision(other.Owner()); }

private:
    float Damage() const;
    void Press(const Collider& loose);

    WeakRef<Body> rigidbody;
    WeakRef<VehicleController> engine;
    WeakRef<TowTruck> towTruck;
    float heldFor = 0;  ///< seconds for which the machine has tried to move and couldn't
    Pace hitTime, pressing, crumbling;
};

/// Damages bots that its vehicle hits, at any speed.
class VehicleCollisions : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<VehicleCollisions>&) {}
    void OnHit(const Hit& hit) override;
};

}  // namespace Game
