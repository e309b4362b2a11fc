#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Layers.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class AIWaypointSystem;
class CarController;

/// Drives a CarController's car from waypoint to waypoint while a bot sits on the driver's seat.
class CarAI : public Component {
public:
    static void Describe(TypeBuilder<CarAI>& type);

    float desiredSpeed = 12;  ///< km/h
    float pace = 1;           ///< factor for desiredSpeed; 0: the car stops and waits
    float steeringSensitivity = 1;
    bool ignoreObstacles = false;
    Ref<SceneObject> currentWaypoint;
    Ref<CarController> carController;  ///< if null at the start, set to the one on the same object
    float Raycastheight = 0.5f, DisatanceUntilStop = 3.5f;  ///< not used
    LayerMask ObstaclesLayerMask = 0;                       ///< not used
    bool blockCar = false;  ///< if true, this component doesn't control the car

    bool canDrive = false;
    float currentDistanceToObjectInFront = 0;  ///< not used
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

    bool isBraking = false;           ///< whether the car brakes for an obstacle; see AISensor
    WeakRef<SceneObject> approached;  ///< the waypoint to which the car drives
    float nearest = 0;                ///< metres; the shortest distance to `approached` so far
    float astray = 0;  ///< seconds since the car came nearer to `approached`; ReturnToLane() reduces it
};

}  // namespace Game
