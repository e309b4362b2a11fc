#include "game/world/controls/KeyboardControls.h"

#include <algorithm>
#include <utility>

#include "game/base/Listed.h"
#include "game/base/Remark.h"
#include "game/base/Smoothing.h"
#include "game/base/Stored.h"
#include "game/world/controls/ButtonVehicle.h"
#include "game/world/controls/DesktopInput.h"
#include "game/world/controls/GameInput.h"
#include "game/world/controls/KeyLetter.h"
#include "game/world/controls/SteeringWheel.h"
#include "game/world/controls/UIVirtualButton.h"
#include "game/world/controls/UIVirtualJoystick.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/canvas/IsInReach.h"
#include "platform/core/TypeSource.h"
#include "platform/device/Screen.h"
#include "platform/physics/Body.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

const StoredFlag isAimingExplained{"AimingExplained", FlagForm::One};

bool IsHeld(Key key, const Component* control) { return Input::Current().IsDown(key) && IsInReach(control); }

/// The speed of the player's vehicle in km/h. 0 while he is on foot.
float SpeedOfCar() {
    auto player = Player::Instance->Get();
    auto car = player && player->playerInteraction ? player->playerInteraction->_myVehicle() : nullptr;
    return car && car->_rigidBody ? car->_rigidBody->Velocity().Length() * 3.6f : 0;
}

/// A factor that makes keys steer less at speed: 1 when the car stands, 0.5 when its speed equals `half`.
float Calmed(float speed, float half) { return 1 / (1 + speed * speed / (half * half)); }

/// Gets into the vehicle whose get-in button is visible. A tutorial may hide the button.
void GetIn() {
    auto buttons = Listed<ButtonVehicle>::Active();
    auto offered = std::ranges::find_if(buttons, &ButtonVehicle::CanGetIn);
    if (offered != buttons.end()) (*offered)->OnClick();
}

}  // namespace

void KeyboardControls::Describe(TypeBuilder<KeyboardControls>& type) {
    type.Field<&KeyboardControls::stick>()
        .Field<&KeyboardControls::brake>()
        .Field<&KeyboardControls::shoot>()
        .Field<&KeyboardControls::beat>()
        .Field<&KeyboardControls::handcuffs>()
        .Field<&KeyboardControls::wheel>()
        .Field<&KeyboardControls::getOut>();
}

void KeyboardControls::OnFrame() {
    KeyLetter::NoticeKeyboard();
    auto isShooting = IsShooting();
    AimByMouse(isShooting);
    auto wanted = DesktopInput::Direction();
    if (isShooting) wanted.x = DesktopInput::Letters().x;
    LookAside(isShooting ? DesktopInput::Arrows().x : 0);
    if (stick) stick->Pull(wanted != Vector2() && IsInReach(stick.Get()) ? wanted : Vector2());
    if (brake) brake->Pull({0, IsHeld(Key::Space, brake.Get()) ? 1.0f : 0.0f});
    if (shoot) shoot->Hold(isShooting);
    if (beat) beat->Hold(IsHeld(Key::F, beat.Get()));
    if (handcuffs) handcuffs->Hold(IsHeld(Key::C, handcuffs.Get()));
    if (wheel) Drive(wanted);

    auto& keys = Input::Current();
    if (!keys.WentDown(Key::E) && !keys.WentDown(Key::Enter)) return;
    if (PlayerInteraction::PlayerInVehicle()) {
        if (IsInReach(getOut.Get())) getOut->OnSubmit();
    } else if (IsInReach(stick.Get())) {
        GetIn();
    }
}

/// The space key both brakes and shoots. After braking it has to be let go first, or a driver who gets out
/// would shoot at once.
bool KeyboardControls::IsShooting() {
    isSpaceUsed = IsHeld(Key::Space, brake.Get()) || (isSpaceUsed && Input::Current().IsDown(Key::Space));
    return !isSpaceUsed && IsHeld(Key::Space, shoot.Get());
}

/// Lets the mouse turn the aim. If a mouse button is already down when the player begins to aim, the mouse
/// first goes on dragging the view until the button is released.
void KeyboardControls::AimByMouse(bool value) {
    auto& device = Input::Current();
    auto isMouse = [](auto& pointer) { return pointer.id == Pointer::MouseId; };
    if (value != holdsMouse && !(value && std::ranges::any_of(device.Pointers(), isMouse))) {
        device.holdsMouse = holdsMouse = value;
        if (value && !isAimingExplained) {
            isAimingExplained = true;
            Remark::Make("how_to_aim");
        }
    }
    auto input = GameInput::Ins->Get();
    if (!holdsMouse || !input) return;
    auto moved = device.MouseMoved() * (1 / Screen::Current().Size().y);
    input->MoveLook({moved.x, -moved.y});
}

/// Turns the aim to the side by the arrow keys. It speeds up, so that a short press only corrects the aim,
/// and a long one follows somebody who runs past.
void KeyboardControls::LookAside(float wanted) {
    // The aim's highest speed and its acceleration, in heights of the screen per second and per second².
    constexpr float Most = 1.5f, Quickening = 4;
    auto seconds = World().Time().Delta();
    looking = wanted == 0 ? 0 : MoveTowards(looking, wanted * Most, Quickening * seconds);
    auto input = GameInput::Ins->Get();
    if (input && looking != 0) input->MoveLook({looking * seconds, 0});
}

/// The faster the car is, the less far and the more slowly a key turns the wheel: at 80 km/h a short press
/// changes the lane. The wheel turns back faster, so that the car goes straight soon after the key is
/// released.
float KeyboardControls::Turned(float from, float wanted) const {
    // How fast the wheel turns away from the middle and back to it. At a speed of 1, it needs a second from
    // the middle to its end.
    constexpr float Away = 4, Back = 8;
    auto speed = SpeedOfCar();
    auto isAway = wanted * from > 0 || from == 0;
    auto quickness = isAway ? Away * Calmed(speed, 72) : Back;
    return MoveTowards(from, wanted * Calmed(speed, 150), quickness * World().Time().Delta());
}

void KeyboardControls::Drive(Vector2 wanted) {
    auto& picture = wheel->steeringWheelGraphic;
    auto isCovered = wanted != Vector2() && !IsInReach(picture.Get());
    if (auto input = GameInput::Ins->Get()) input->isSteeringWheelCovered = isCovered;
    if (wheel->IsTouched() || isCovered) wanted = {};
    auto isHeld = wanted.y != 0;
    auto isInReverse = wheel->currentGear == 0;
    if (isHeld && isInReverse == (wanted.y > 0)) {
        wheel->ChangeGearButton();
        hasReversed = !isInReverse;
    } else if (!isHeld && std::exchange(hasReversed, false) && isInReverse) {
        // Shift back to forward. Otherwise the car would drive backwards when a finger next holds the wheel.
        wheel->ChangeGearButton();
    }
    wheel->Hold(isHeld);
    // Keys turn the wheel until a finger takes it, or it is back in the middle.
    isTurning = wanted != Vector2() || (isTurning && !wheel->IsTouched() && wheel->wheelAngle != 0);
    if (isTurning)
        wheel->wheelAngle = Turned(wheel->GetClampedValue(), wanted.x) * wheel->maximumSteeringAngle;
}

void RegisterKeyboardControls(TypeRegistry& types) {
    AddComponent<KeyboardControls>(types, "Game.KeyboardControls");
}

}  // namespace Game
