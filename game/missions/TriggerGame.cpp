#include "game/missions/TriggerGame.h"

#include "game/base/LayerMasks.h"
#include "game/missions/MissionProgress.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/CarController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "game/world/vehicles/VehicleSync.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"

namespace Game {

void TriggerGame::Describe(TypeBuilder<TriggerGame>& type) {
    type.Field<&TriggerGame::OnTriggerEnterEvent>()
        .Field<&TriggerGame::OnTriggerEnterEventWithDelay>()
        .Field<&TriggerGame::OnTriggerExitEvent>()
        .Field<&TriggerGame::OnTriggerExitEventWithDelay>()
        .Field<&TriggerGame::layerMask>()
        .Field<&TriggerGame::eventDelay>()
        .Field<&TriggerGame::isPlayer>()
        .Field<&TriggerGame::checkIfPlayerInVehicle>()
        .Field<&TriggerGame::saveNameObject>()
        .Field<&TriggerGame::onlyOnce>()
        .Field<&TriggerGame::changeCar>()
        .Field<&TriggerGame::maxKmh>()
        .Field<&TriggerGame::torque>()
        .Field<&TriggerGame::showTutorialHandMovingOutVehicleButton>()
        .Field<&TriggerGame::forceTutorialOutVehicleButton>()
        .Field<&TriggerGame::getOutCarAndLock>();
}

bool TriggerGame::IsPlayer(const SceneObject& object) {
    auto machine = object.FindUpward<VehicleDriver>();
    return (machine && machine->isDriverInside()) || Player::IsPlayer(object);
}

bool TriggerGame::IsPlayerInVehicle(const SceneObject& object) {
    auto vehicle = object.FindUpward<VehicleSync>();
    return vehicle && vehicle->isPlayerInside();
}

CarController* TriggerGame::GetCarController(const SceneObject& object) {
    return object.FindUpward<CarController>();
}

bool TriggerGame::IsIn(LayerMask mask, const Collider& body) { return IsInZone(mask, body.Owner()); }

void TriggerGame::OnEnter(Collider& body) {
    OnTrigger(body, OnTriggerEnterEvent, OnTriggerEnterEventWithDelay);
}
void TriggerGame::OnLeave(Collider& body) {
    OnTrigger(body, OnTriggerExitEvent, OnTriggerExitEventWithDelay);
}

void TriggerGame::OnDisable() {
    if (showTutorialHandMovingOutVehicleButton) GameState::showTutorialHandMovingOutVehicleButton = false;
}

void TriggerGame::OnTrigger(Collider& body, const AuthoredCalls& calls, const AuthoredCalls& delayed) {
    if ((onlyOnce && called) || !IsIn(layerMask, body)) return;
    auto& object = body.Owner();
    if (isPlayer) {
        if (IsPlayer(object)) Fire(body, calls, delayed);
        return;
    }
    if (!checkIfPlayerInVehicle) {
        called = true;
        calls.Run();
        Remember();
        return;
    }
    if (!IsPlayerInVehicle(object)) return;
    if (showTutorialHandMovingOutVehicleButton || forceTutorialOutVehicleButton)
        GameState::showTutorialHandMovingOutVehicleButton = true;
    if (forceTutorialOutVehicleButton) GameState::TutorialHandMovingOutVehicleButtonShowed = false;
    Fire(body, calls, delayed);
    auto car = getOutCarAndLock ? GetCarController(object) : nullptr;
    if (!car) return;
    auto player = Player::Instance->Get();
    if (player && player->playerInteraction) player->playerInteraction->GetOutVehicle();
    if (auto seats = car->Find<VehicleSync>()) seats->isLocked = true;
}

void TriggerGame::Fire(Collider& body, const AuthoredCalls& calls, const AuthoredCalls& delayed) {
    called = true;
    calls.Run();
    if (!delayed.calls.empty() && Core::BehaviourHost)
        Core::BehaviourHost->InvokeAfter([delayed] { delayed.Run(); }, eventDelay);
    Remember();
    auto car = changeCar ? GetCarController(body.Owner()) : nullptr;
    if (!car) return;
    car->maxSpeedKMH = maxKmh;
    car->motorForce = torque;
}

void TriggerGame::Remember() {
    if (saveNameObject) MissionProgress::MissionSave = saveNameObject->Name();
}

void RegisterTriggerGame(TypeRegistry& types) { AddComponent<TriggerGame>(types, "Game.TriggerGame"); }

}  // namespace Game
