#include "game/missions/TriggerEvent.h"

#include "game/missions/TriggerGame.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"

namespace Game {

void TriggerEvent::Describe(TypeBuilder<TriggerEvent>& type) {
    type.Field<&TriggerEvent::OnTriggerEnterEvent>()
        .Field<&TriggerEvent::OnTriggerEnterEventWithDelay>()
        .Field<&TriggerEvent::OnTriggerExitEvent>()
        .Field<&TriggerEvent::eventDelay>()
        .Field<&TriggerEvent::layerMask>()
        .Field<&TriggerEvent::checkIfPlayerInVehicle>();
}

void TriggerEvent::OnEnter(Collider& body) {
    if (!TriggerGame::IsIn(layerMask, body)) return;
    if (checkIfPlayerInVehicle && !TriggerGame::IsPlayerInVehicle(body.Owner())) return;
    OnTriggerEnterEvent.Run();
    if (OnTriggerEnterEventWithDelay.calls.empty() || !Core::BehaviourHost) return;
    Core::BehaviourHost->InvokeAfter([delayed = OnTriggerEnterEventWithDelay] { delayed.Run(); }, eventDelay);
}

void TriggerEvent::OnLeave(Collider& body) {
    if (TriggerGame::IsIn(layerMask, body)) OnTriggerExitEvent.Run();
}

void RegisterTriggerEvent(TypeRegistry& types) { AddComponent<TriggerEvent>(types, "Game.TriggerEvent"); }

}  // namespace Game
