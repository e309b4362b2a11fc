#pragma once

#include "game/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class GameInput;
class GameplayWindow;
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

    void OnStart() override;
    void OnFrame() override;

private:
    bool IsDown(Key key) const { return isListening && Input::Current().IsDown(key); }
    SteeringWheel* Wheel() const;  ///< on the screen
    void Walk(GameInput& input, Vector2 wanted);
    void Fight(GameInput& input, bool isOnFoot);
    void Drive(GameInput& input, Vector2 wanted);
    float Turned(float from, float wanted) const;  ///< -1 to 1: the wheel after this frame
    void GetInOrOut(GameInput& input) const;

    WeakRef<GameplayWindow> window;  ///< with the controls; none: everything goes to the input itself
    bool isListening = true;         ///< no other window is open
    Vector2 walked;
    bool isHolding = false, isBraking = false, isShooting = false, isBeating = false;
    bool isTurning = false;  ///< the wheel on the screen
    float steering = 0;      ///< where there is no wheel on the screen
};

}  // namespace Game
