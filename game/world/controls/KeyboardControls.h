#pragma once

#include "game/base/Namespaces.h"
#include "platform/canvas/Button.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class SteeringWheel;
class UIVirtualButton;
class UIVirtualJoystick;

/// Moves the controls on the screen by the keyboard, as long as a finger could reach them:
///
///     W A S D, arrows   walk, or drive and steer
///     space             shoot, or brake; while it shoots, the mouse and the arrows to the sides turn the aim
///     F, C              punch, handcuff
///     E, Enter          get in, get out
///
/// Buttons that do something once per press have a KeyLetter instead.
class KeyboardControls : public Component {
public:
    static void Describe(TypeBuilder<KeyboardControls>& type);

    Ref<UIVirtualJoystick> stick, brake;
    Ref<UIVirtualButton> shoot, beat, handcuffs;
    Ref<SteeringWheel> wheel;
    Ref<Button> getOut;

    void OnFrame() override;
    void OnDisable() override { AimByMouse(false); }

private:
    bool IsShooting();
    void AimByMouse(bool value);
    void LookAside(float wanted);
    void Drive(Vector2 wanted);
    float Turned(float from, float wanted) const;  ///< the wheel's position after this frame, -1 to 1
    float looking = 0;  ///< speed at which the aim turns to the side, in heights of the screen per second
    bool holdsMouse = false;   ///< the mouse turns the aim without a button
    bool isSpaceUsed = false;  ///< the space key has braked: it must be let go before it shoots
    bool isTurning = false;    ///< a key turns the steering wheel
    bool hasReversed = false;  ///< a key has put the car into reverse, not a finger
};

}  // namespace Game
