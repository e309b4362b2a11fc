#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Body;
class Wheel;
}  // namespace platform

namespace Game {

/// Drives traffic cars and machines by throttle, brakes and steering. If the brakes are still held when the
/// vehicle has stopped, it reverses. Each Wheel below its object turns a visible wheel with a matching
/// name: the Wheel on "hub_fl", for example, turns "wheel_fl". The two front wheels steer.
class VehicleController : public Component {
public:
    struct Input {
        float throttle = 0, brakes = 0;  ///< 0 to 1
        float steering = 0;              ///< -1 (left) to 1 (right)
    };
    static void Describe(TypeBuilder<VehicleController>& type);

    float motor = 500, brake = 2000;  ///< Nm on each wheel
    float lock = 30;                  ///< largest steering angle in degrees; smaller at speed
    float topSpeed = 60;              ///< km/h
    float reverseSpeed = 15;          ///< km/h
    float freeSlowing = 0;            ///< m/s² while no pedal is down, in addition to the engine's brake
    bool turnsOnTheSpot = false;      ///< for tracks: the two sides run in opposite directions
    Ref<SceneObject> brakeLights, driveBackwardsLights;  ///< active while the lights are on

    Input input;
    bool isHolding = false;  ///< if true, braking never makes the vehicle reverse

    float Speed() const;  ///< m/s; below 0 backwards

    void OnStart() override;
    void OnStep() override;
    void OnLateFrame() override;

private:
    struct Rolling {
        WeakRef<Wheel> wheel;
        WeakRef<SceneObject> shown;
    };
    void ShowLights(bool isBraking, bool isReversing);
    void Steer(float kmh);
    void TurnOnTheSpot();

    WeakRef<Body> body;
    std::vector<Rolling> wheels;  ///< from front to rear
    float steering = 0;           ///< -1 to 1; follows the input smoothly
};

}  // namespace Game
