#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Layers.h"

namespace Game {

class CarController;

/// A zone of a mission. When an object on one of its layers enters or leaves, it calls the functions that the
/// scene file lists. It can also store a checkpoint, change the speed of the player's car, or make him get
/// out and lock the car.
class TriggerGame : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TriggerGame>& type);

    AuthoredCalls OnTriggerEnterEvent, OnTriggerEnterEventWithDelay;
    AuthoredCalls OnTriggerExitEvent, OnTriggerExitEventWithDelay;
    LayerMask layerMask = 0;
    /// Seconds until the events with "WithDelay" in their names run. This needs isPlayer or
    /// checkIfPlayerInVehicle: without these flags, such events never run.
    float eventDelay = 1;
    bool isPlayer = false;                ///< reacts only to the player, on foot or in a vehicle
    bool checkIfPlayerInVehicle = false;  ///< reacts only to the player's vehicle
    Ref<SceneObject> saveNameObject;      ///< the checkpoint to store; may be null
    bool onlyOnce = true;
    bool changeCar = false;
    /// New values for the player's car if changeCar is set: top speed in km/h, and CarController::motorForce.
    float maxKmh = 150, torque = 500;
    bool showTutorialHandMovingOutVehicleButton = false, forceTutorialOutVehicleButton = false;
    bool getOutCarAndLock = false;

    bool called = false;  ///< an object has entered or left; if onlyOnce is set, later ones are ignored

    /// True for the player on foot, and for each part of the vehicle or machine in which he sits.
    static bool IsPlayer(const SceneObject& object);
    static bool IsPlayerInVehicle(const SceneObject& object);
    static CarController* GetCarController(const SceneObject& object);
    static bool IsIn(LayerMask mask, const Collider& body);

    void OnEnter(Collider& body) override;
    void OnLeave(Collider& body) override;
    void OnDisable() override;

private:
    void OnTrigger(Collider& body, const AuthoredCalls& calls, const AuthoredCalls& delayed);
    void Fire(Collider& body, const AuthoredCalls& calls, const AuthoredCalls& delayed);
    void Remember();
};

}  // namespace Game
