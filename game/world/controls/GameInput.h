#pragma once

#include <optional>
#include <vector>

#include "game/base/Static.h"
#include "platform/input/Input.h"
#include "platform/physics/Physics.h"

namespace Game {

class ATMController;
class ButtonVehicle;

/// The current state of the player's controls. The controls on the screen write it, the game reads it.
class GameInput : public Component {
public:
    static void Describe(TypeBuilder<GameInput>& type);

    static inline Static<WeakRef<GameInput>> Ins;
    static inline StaticEvent<> OnStartShootingEvent, OnStopShootingEvent;
    static inline StaticEvent<bool> OnGetOutButtonStateChanged;

    float steerValue = 0;                 ///< -1 (left) to 1 (right)
    bool isSteeringWheelHold = false;     ///< also the accelerator: the car drives while the wheel is held
    bool isSteeringWheelCovered = false;  ///< driving keys are held, but can't reach the wheel
    float brakingForceInput = 0;          ///< 0 to 1
    bool isBeatButtonHold = false;
    int32_t gear = 0;       ///< 1 forward, -1 reverse
    Vector2 lookDirection;  ///< direction in which a finger turns the view; the view turns until this is zero
    Vector2 lookMoved;      ///< movement of the mouse since this was last read, in heights of the screen
    Vector2 moveDirection;  ///< each component from -1 to 1
    bool aim = false;
    bool weaponWheel = false, getOUT = false, sprint = false, tryHandcuff = false;
    std::vector<RayHit> hits;  ///< colliders below the last tap
    WeakRef<ButtonVehicle> buttonVehicle;
    WeakRef<ATMController> atmController;

    // Called by the events of the controls on the screen
    void BeatButtonDown() { isBeatButtonHold = true; }
    void BeatButtonUp() { isBeatButtonHold = false; }
    void ChangeBeatInput(bool value) { isBeatButtonHold = value; }
    void ChangeSteerValue(float value) { steerValue = value; }
    void ChangeIsSteeringWheelHold(bool value) { isSteeringWheelHold = value; }
    void ChangeBrakingForceInput(float value) { brakingForceInput = value; }
    void ChangeGearInput(int32_t value) { gear = value; }
    void ChangelWeaponWheelInput(bool value) { weaponWheel = value; }
    void ChangeFullScreenLookInput(Vector2 value) { lookDirection = value; }
    void MoveLook(Vector2 by) { lookMoved = lookMoved + by; }
    void ChangelMoveInput(Vector2 value);
    void ChangelAimInput(bool value);
    void ChangeHandcuffInput(bool value);
    void ChangeGetOUTInput(bool value);  ///< leaves the vehicle, whatever the value is
    bool isMovingInput() const;

    static bool IsCovered(Vector2 pixel);  ///< whether a control covers the world at this pixel
    static bool IsDrag(Vector2 pixels);    ///< whether a finger that moved this far is dragging, not tapping

    void OnCreate() override;
    void OnFrame() override;

private:
    void LetGo();
    void Follow(const Pointer& pointer);
    void Tap(Vector2 pixel);

    /// The finger or mouse that may be tapping, as it was when it went down. Empty once it has moved too far
    /// for a tap.
    std::optional<Pointer> tapping;
};

}  // namespace Game
