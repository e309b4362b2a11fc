#pragma once

#include "game/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class GameInput;
class SteeringWheel;

/// Lets a keyboard work the controls on the screen:
///
///     W A S D, arrows   walk, or drive and steer
///     space             shoot, or brake
///     F                 punch
///     E, Enter          get in, get out
///     T                 gestures
class KeyboardControls : public Component {
public:
    static void Describe(TypeBuilder<KeyboardControls>&) {}

    void OnFrame() override;

private:
    void Walk(GameInput& input, Vector2 wanted);
    void Fight(GameInput& input, bool isOnFoot);
    void Drive(GameInput& input, Vector2 wanted);
    static void GetInOrOut(GameInput& input);

    Ref<SteeringWheel> wheel;  ///< on the screen; looked for when a ride begins
    bool wasDriving = false;
    Vector2 walked;
    bool isHolding = false, isBraking = false, isShooting = false, isBeating = false;
    float steering = 0;  ///< where there is no wheel on the screen
};

}  // namespace Game
