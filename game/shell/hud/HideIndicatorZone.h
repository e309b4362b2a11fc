#pragma once

#include "game/base/Static.h"
#include "platform/physics/Physics.h"
#include "platform/physics/TouchListener.h"

namespace Game {

class VehicleDriver;

/// A zone in which the hint arrow is hidden.
class HideIndicatorZone : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<HideIndicatorZone>& type);

    static inline Static<bool> IsInHideZone{false};

    LayerMask triggerLayer = Layers::All;
    WeakRef<VehicleDriver> vehicleDriver;  ///< vehicle that the zone is part of; null if there is none

    void OnStart() override;
    void OnEnable() override { IsInHideZone = false; }
    void OnDisable() override { IsInHideZone = false; }
    void OnFrame() override;
    void OnEnter(Collider& other) override;
    void OnInside(Collider& other) override { OnEnter(other); }
    void OnLeave(Collider& other) override;

private:
    bool IsPlayer(const Collider& other) const;

    WeakRef<Collider> visitor;  ///< collider of the player, or of his vehicle, in the zone
    bool isVisited = false;
};

}  // namespace Game
