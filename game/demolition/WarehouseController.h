#pragma once

#include "game/base/Static.h"
#include "game/demolition/Pace.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Layers.h"

namespace Game {

/// A zone that loads trucks with building materials.
class WarehouseController : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<WarehouseController>& type);

    static inline Static<WeakRef<WarehouseController>> Ins;

    AuthoredCalls OnVehicleLoadedEvent;   ///< runs when a truck is full
    AuthoredCalls OnVehicleEnteredEvent;  ///< runs for each portion that a truck gets, despite its name
    LayerMask triggerLayerMask = Layers::All;
    float loadInterval = 0.1f;  ///< seconds
    /// Number of the first mission in which the parking zone is shown.
    int32_t allowedWarehouseFromMission = 2;
    Ref<SceneObject> parkingZone;

    Vector3 TargetPosition() const { return (parkingZone ? *parkingZone : Owner()).Position(); }

    void OnCreate() override { Ins = this; }
    void OnFrame() override;
    void OnInside(Collider& other) override;

private:
    Pace lastLoadTime;
};

}  // namespace Game
