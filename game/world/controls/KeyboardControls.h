#pragma once

#include "game/base/Namespaces.h"
#include "platform/canvas/Button.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class SteeringWheel;
class UIVirtualButton;
class UIVirtualJoystick;

/// Lets a keyboard work the controls on the screen, as long as a finger could:
///
///     W A S D, arrows   walk, or drive and steer
///     space             shoot, or brake; while it shoots, the mouse and the arrows to the sides turn the aim
///     F, C              punch, handcuff
///     E, Enter          get in, get out
///
/// A button that is only pressed has a KeyLetter for that.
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
    float Turned(float from, float wanted) const;  ///< -1 to 1: the wheel after this frame

    float looking = 0;         ///< aside, in heights of the screen per second
    bool holdsMouse = false;   ///< its movements turn the aim, without a button
    bool isSpaceUsed = false;  ///< to brake: it has to be let go before it shoots
    bool isTurning = false;    ///< the wheel
    bool hasReversed = false;  ///< the gear is in reverse for a key, not for a finger
};

}  // namespace Game
