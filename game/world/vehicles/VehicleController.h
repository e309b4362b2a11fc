#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Body;
class Wheel;
}  // namespace platform

namespace Game {

/// Drives whatever has wheels below it, by three controls: traffic cars and machines. Braking goes on into
/// reverse. "hub_fl" is the Wheel that "wheel_fl" looks like; front wheels steer, or rear ones.
class VehicleController : public Component {
public:
    struct Input {
        float throttle = 0, brakes = 0;  ///< 0 to 1
        float steering = 0;              ///< -1 to 1
    };
    static void Describe(TypeBuilder<VehicleController>& type);

    float motor = 500, brake = 2000;  ///< Nm on each wheel
    float lock = 30;                  ///< degrees, less the faster it is
    float topSpeed = 60;              ///< km/h
    float reverseSpeed = 15;          ///< km/h
    float freeSlowing = 0;            ///< m/s² while no pedal is down, besides the engine's brake
    bool turnsOnTheSpot = false;      ///< on tracks: the two sides run against each other

    Input input;
    bool isHolding = false;  ///< the brakes don't go on into reverse

    float Speed() const;  ///< m/s ahead

    void OnStart() override;
    void OnStep() override;
    void OnLateFrame() override;

private:
    struct Rolling {
        WeakRef<Wheel> wheel;
        WeakRef<SceneObject> shown;
    };
    void Steer(float kmh);
    void TurnOnTheSpot();

    WeakRef<Body> body;
    std::vector<Rolling> wheels;  ///< from front to rear
    float steering = 0;           ///< as far as the hands have turned
};

}  // namespace Game
