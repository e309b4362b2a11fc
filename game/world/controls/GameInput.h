#pragma once

#include <optional>
#include <vector>

#include "game/base/Static.h"
#include "platform/input/Input.h"
#include "platform/physics/Physics.h"

namespace Game {

class ATMController;
class ButtonVehicle;

/// What the player wants at this moment. The controls on the screen write it, everything else reads it.
class GameInput : public Component {
public:
    static void Describe(TypeBuilder<GameInput>& type);

    static inline Static<WeakRef<GameInput>> Ins;
    static inline StaticEvent<> OnStartShootingEvent, OnStopShootingEvent;
    static inline StaticEvent<bool> OnGetOutButtonStateChanged;

    float steerValue = 0;  ///< -1 is all left
    bool isSteeringWheelHold = false;
    bool isSteeringWheelCovered = false;  ///< by a window: keys don't drive, either
    float brakingForceInput = 0;
    bool isBeatButtonHold = false;
    int32_t gear = 0;  ///< 1 forward, -1 back
    Vector2 lookDirection;
    Vector2 lookMoved;      ///< by a mouse since somebody last looked, in heights of the screen
    Vector2 moveDirection;  ///< each component from -1 to 1
    bool aim = false;
    bool weaponWheel = false, getOUT = false, sprint = false, tryHandcuff = false;
    std::vector<RayHit> hits;  ///< of the last tap
    WeakRef<ButtonVehicle> buttonVehicle;
    WeakRef<ATMController> atmController;

    // For the controls' events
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
    void ChangeGetOUTInput(bool value);  ///< gets out, whatever the value
    bool isMovingInput() const;

    static bool IsCovered(Vector2 pixel);  ///< something on the screen keeps a touch from the world
    static bool IsDrag(Vector2 pixels);    ///< that a finger has moved: it looks around, and taps nothing

    void OnCreate() override;
    void OnFrame() override;

private:
    void LetGo();
    void Follow(const Pointer& pointer);
    void Tap(Vector2 pixel);

    std::optional<Pointer> tapping;  ///< as it was put down on the world
};

}  // namespace Game
