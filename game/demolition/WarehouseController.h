#pragma once

#include "game/base/Static.h"
#include "game/demolition/Pace.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Layers.h"

namespace Game {

/// Fills trucks in its zone with building materials.
class WarehouseController : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<WarehouseController>& type);

    static inline Static<WeakRef<WarehouseController>> Ins;

    AuthoredCalls OnVehicleLoadedEvent;   ///< the truck is full
    AuthoredCalls OnVehicleEnteredEvent;  ///< with each portion
    LayerMask triggerLayerMask = Layers::All;
    float loadInterval = 0.1f;                ///< seconds
    int32_t allowedWarehouseFromMission = 2;  ///< from then on the parking zone shows
    Ref<SceneObject> parkingZone;

    Vector3 TargetPosition() const { return (parkingZone ? *parkingZone : Owner()).Position(); }

    void OnCreate() override { Ins = this; }
    void OnFrame() override;
    void OnInside(Collider& other) override;

private:
    Pace lastLoadTime;
};

}  // namespace Game
