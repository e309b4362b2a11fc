#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Layers.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class AIWaypointSystem;
class CarController;

/// The hands and feet of a bot on a kit car's driver's seat.
class CarAI : public Component {
public:
    static void Describe(TypeBuilder<CarAI>& type);

    float desiredSpeed = 12;  ///< km/h
    float pace = 1;           ///< share of it that he drives for now; 0: he waits
    float steeringSensitivity = 1;
    bool ignoreObstacles = false;
    Ref<SceneObject> currentWaypoint;
    Ref<CarController> carController;  ///< the car's own when it is not set
    float Raycastheight = 0.5f, DisatanceUntilStop = 3.5f;
    LayerMask ObstaclesLayerMask = 0;
    bool blockCar = false;

    bool canDrive = false;
    float currentDistanceToObjectInFront = 0;
    float steer = 0, targetAngle = 0, accel = 0;
    Vector3 offsetTargetPos, localTarget;

    void AllowDriving() { canDrive = true; }
    void StopDriving();
    void Brake(float brakingForceInput);
    void SetWaypoint(const Ref<AIWaypointSystem>& waypoint);

    void OnCreate() override;
    void OnStep() override;

private:
    void Steer();
    void CountAstray();
    static bool IsInSight(const Vector3& place);
    bool IsTaken(const Vector3& place) const;
    void ReturnToLane();

    bool isBraking = false;  ///< for something in the way
    WeakRef<SceneObject> approached;
    float nearest = 0;  ///< that it has come to that waypoint
    float astray = 0;   ///< seconds since it came nearer
};

}  // namespace Game
