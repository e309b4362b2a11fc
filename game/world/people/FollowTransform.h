#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class KeepClearStage;
}

namespace Game {

/// The point that the player's camera follows. It moves with the player's body, and its rotation is the
/// direction of the view: ahead of the body, or while the player aims, wherever he looks.
class FollowTransform : public Component {
public:
    static void Describe(TypeBuilder<FollowTransform>& type);

    WeakRef<SceneObject> positionTarget, rotationTarget;
    Vector3 offset, aimOffset;
    Vector3 rotationOffset;  ///< degrees by which the player has turned the view
    Vector3 calculateOffset, vel;
    Vector3 rotVel;
    Vector3 newAngle;  ///< degrees

    /// At a wall, the camera turns aside to find room. This turns the view's direction to where the camera
    /// really looks, and returns the degrees.
    float TurnToPicture();
    /// When the next camera takes over, it doesn't turn aside at walls until the player moves on, for two
    /// seconds at most.
    void HoldPicture();
    /// With true, the camera stays behind the player's body, for example while keys turn him. With false, his
    /// body turns to where the camera looks. Changes back to false as soon as there is room straight behind
    /// him.
    void FollowTurn(bool value);
    bool IsFollowingTurn() const;

    void OnStart() override;
    void OnLateFrame() override;

private:
    KeepClearStage* Room() const;
    float Level(float height, float seconds);
    Vector3 FindPlace(float seconds);

    /// The smoothed height of the ground below the player, and the speed at which it changes, in m/s.
    float level = 0, rising = 0;
    float lying = 0;         ///< 1 while the player's body lies on the ground; sinks to 0 while he gets up
    Vector3 lastLying;       ///< last place of the lying body
    bool wasAiming = false;  ///< whether the player aimed in the last frame
};

}  // namespace Game
