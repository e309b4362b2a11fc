#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Layers.h"

namespace Game {

class CarController;

/// A zone of a mission: runs calls when the player, his car or anything else comes in or goes out, remembers
/// where the mission goes on, and changes or locks the car.
class TriggerGame : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TriggerGame>& type);

    AuthoredCalls OnTriggerEnterEvent, OnTriggerEnterEventWithDelay;
    AuthoredCalls OnTriggerExitEvent, OnTriggerExitEventWithDelay;
    LayerMask layerMask = 0;
    float eventDelay = 1;                 ///< seconds
    bool isPlayer = false;                ///< only for the player, on foot or driving
    bool checkIfPlayerInVehicle = false;  ///< only for a vehicle that he is in
    Ref<SceneObject> saveNameObject;      ///< its name says where the mission goes on
    bool onlyOnce = true;
    bool changeCar = false;
    float maxKmh = 150, torque = 500;  ///< that the car gets then
    bool showTutorialHandMovingOutVehicleButton = false, forceTutorialOutVehicleButton = false;
    bool getOutCarAndLock = false;

    bool called = false;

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
