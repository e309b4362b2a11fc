#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class KeepClearStage;
}

namespace Game {

/// What the player's camera looks along: stays with the player's body, and looks ahead of it, or while
/// aiming, wherever the player looks.
class FollowTransform : public Component {
public:
    static void Describe(TypeBuilder<FollowTransform>& type);

    WeakRef<SceneObject> positionTarget, rotationTarget;
    Vector3 offset, aimOffset;
    Vector3 rotationOffset;  ///< degrees
    Vector3 calculateOffset, vel;
    Vector3 rotVel;
    Vector3 newAngle;  ///< degrees

    float TurnToPicture();  ///< gives the degrees
    void HoldPicture();     ///< it doesn't turn aside any more until the player goes on
    /// Whether the player's body leads, which keys have turned, and not the picture. It ends by itself once
    /// the camera stands straight behind him.
    void FollowTurn(bool value);
    bool IsFollowingTurn() const;

    void OnStart() override;
    void OnLateFrame() override;

private:
    KeepClearStage* Room() const;
    float Level(float height, float seconds);
    Vector3 FindPlace(float seconds);

    float level = 0, rising = 0;  ///< of the ground below the player, smoothed; m/s
    float lying = 0;              ///< 1: follows a fallen body, on its way to 0 one that gets up
    Vector3 lastLying;
    bool wasAiming = false;  ///< in the last frame
};

}  // namespace Game
