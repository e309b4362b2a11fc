#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// The point that the player's camera follows. It moves with the player's body. Its rotation is the direction
/// of the view: it turns with the body, but while the player aims, it is independent of the body.
class FollowTransform : public Component {
public:
    static void Describe(TypeBuilder<FollowTransform>& type);

    WeakRef<SceneObject> positionTarget, rotationTarget;
    Vector3 offset, aimOffset;
    Vector3 rotationOffset;  ///< degrees by which the player has turned the view
    Vector3 calculateOffset, vel;
    Vector3 rotVel;
    Vector3 newAngle;  ///< wanted pitch and yaw, in degrees

    void OnStart() override;
    void OnLateFrame() override;

private:
    float Level(float height, float seconds);
    Vector3 FindPlace(float seconds);

    /// The smoothed height of the ground below the player, and the speed at which it changes, in m/s.
    float level = 0, rising = 0;
    /// Share of lastLying in the place that the camera follows. It is 1 while the player lies on the ground,
    /// and falls to 0 while he gets up.
    float lying = 0;
    Vector3 lastLying;       ///< last position of the player's hips while he lay on the ground
    bool wasAiming = false;  ///< whether the player aimed in the last frame
};

}  // namespace Game
