#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Layers.h"

namespace Game {

/// A zone that runs calls, each time something comes in or goes out.
class TriggerEvent : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TriggerEvent>& type);

    AuthoredCalls OnTriggerEnterEvent, OnTriggerEnterEventWithDelay, OnTriggerExitEvent;
    float eventDelay = 1;  ///< seconds
    LayerMask layerMask = 0;
    bool checkIfPlayerInVehicle = false;  ///< on coming in, only for a vehicle that he is in

    void OnEnter(Collider& body) override;
    void OnLeave(Collider& body) override;
};

}  // namespace Game
