#pragma once

#include <array>

#include "game/base/Namespaces.h"
#include "platform/cameras/CameraStages.h"

namespace Game {

/// Keeps a camera that follows a vehicle out of walls, awnings and roofs. Near a wall, the camera comes
/// closer, looks over the vehicle's roof, and turns a little to where there is more room. Under an awning, it
/// stays lower. It begins to do so before the obstacle is in the way, so that the picture doesn't jump.
class SwingClearStage : public ObstacleStage {
public:
    /// Height of the camera when a wall brings it right up to the vehicle, in metres above the point `from`.
    /// Choose it so that the camera sees over the vehicle's roof.
    float closeHeight = 2;

    /// Returns the camera's next place, near `wanted`. The point `from` of the vehicle stays in sight. Call
    /// it once per frame.
    Vector3 FindPlace(const Vector3& from, const Vector3& wanted, float seconds);

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
    void Cut() override { isCut = true; }

private:
    /// A value that changes smoothly, and its change per second.
    struct Moving {
        float value = 0, speed = 0;
    };
    static constexpr int Sides = 24;  ///< number of directions to each side in which the room is measured

    void Approach(Moving& moving, float target, float time, float seconds) const;
    float FreeLine(const Vector3& seen, const Vector3& from, const Vector3& way, bool hanging) const;
    float FreeShare(const Vector3& from, const Vector3& way) const;
    float FreeWall(const Vector3& from, const Vector3& way) const;
    float RoomOver(const Vector3& from, const Vector3& way) const;
    void Measure(const Vector3& from, const Vector3& way);
    float RoomAt(float aside) const;
    float FindTurn() const;
    float FindCeiling(const Vector3& from, const Vector3& way, float most) const;

    /// Which share of its wanted distance the camera may use in each direction, from left to right.
    /// Neighbouring values differ so little that the camera doesn't jump while it turns.
    std::array<float, 2 * Sides + 1> rooms{};
    float wantedTurn = 0;  ///< degrees to the side; `turn` approaches it
    Moving turn;           ///< degrees by which the camera has turned around the vehicle
    float distance = 1;    ///< share of the wanted distance from the vehicle
    Moving lowered;        ///< metres by which the camera stays lower than wanted
    bool isCut = true;     ///< set by Cut(): the next place must not depend on earlier ones
};

}  // namespace Game
