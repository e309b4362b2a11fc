#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Layers.h"

namespace Game {

/// A zone that calls functions each time an object on one of its layers enters or leaves. The scene file
/// lists the functions.
class TriggerEvent : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TriggerEvent>& type);

    AuthoredCalls OnTriggerEnterEvent, OnTriggerEnterEventWithDelay, OnTriggerExitEvent;
    float eventDelay = 1;  ///< seconds until OnTriggerEnterEventWithDelay runs
    LayerMask layerMask = 0;
    /// Whether only the player's vehicle triggers the calls for entering. Those for leaving ignore this flag.
    bool checkIfPlayerInVehicle = false;

    void OnEnter(Collider& body) override;
    void OnLeave(Collider& body) override;
};

}  // namespace Game
