#include "game/world/controls/KeyboardControls.h"

#include <algorithm>

#include "game/shell/hud/GameplayWindow.h"
#include "game/world/companions/EmoteWheel.h"
#include "game/world/controls/ButtonVehicle.h"
#include "game/world/controls/DesktopInput.h"
#include "game/world/controls/GameInput.h"
#include "game/world/controls/Smoothing.h"
#include "game/world/controls/SteeringWheel.h"
#include "game/world/controls/UIVirtualJoystick.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "platform/scene/World.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {

void KeyboardControls::OnStart() { window = World().FindAny<GameplayWindow>(true); }

void KeyboardControls::OnFrame() {
    auto input = GameInput::Ins->Get();
    if (!input) return;
    isListening = !window || window->IsEnabled() || !Core::UI || !Core::UI->GetCurrentFocusedWindow();
    auto& keys = Input::Current();
    if (isListening && (keys.WentDown(Key::E) || keys.WentDown(Key::Enter))) GetInOrOut(*input);
    if (isListening && keys.WentDown(Key::T)) {
        if (auto wheel = World().FindAny<EmoteWheel>()) wheel->ToggleWheel();
    }
    auto wanted = isListening ? DesktopInput::Direction() : Vector2();
    auto isDriving = PlayerInteraction::PlayerInVehicle();
    Walk(*input, isDriving ? Vector2{} : wanted);
    Fight(*input, !isDriving);
    Drive(*input, isDriving ? wanted : Vector2{});
}

/// Says it only when it has changed: a finger may be on the joystick.
void KeyboardControls::Walk(GameInput& input, Vector2 wanted) {
    if (wanted == walked) return;
    walked = wanted;
    auto controls = window ? window->movingJoystick : nullptr;
    auto stick = controls ? controls->FindBelow<UIVirtualJoystick>(true) : nullptr;
    if (stick) {
        stick->Pull(wanted);
    } else {
        input.ChangelMoveInput(wanted);
    }
}

SteeringWheel* KeyboardControls::Wheel() const {
    auto hud = window ? window->steeringWheelHUD : nullptr;
    return hud && hud->IsActive() ? hud->Find<SteeringWheel>() : nullptr;
}

void KeyboardControls::Fight(GameInput& input, bool isOnFoot) {
    auto shoots = isOnFoot && IsDown(Key::Space), beats = isOnFoot && IsDown(Key::F);
    if (shoots != std::exchange(isShooting, shoots)) input.ChangelAimInput(shoots);
    if (beats != std::exchange(isBeating, beats)) input.ChangeBeatInput(beats);
}

/// Back quicker than away: a car that goes on turning after the key has been let go can't be aimed.
float KeyboardControls::Turned(float from, float wanted) const {
    constexpr float Away = 4, Back = 8;  // per second
    return MoveTowards(from, wanted, (wanted * from > 0 ? Away : Back) * World().Time().Delta());
}

void KeyboardControls::Drive(GameInput& input, Vector2 wanted) {
    auto isHeld = wanted.y != 0;
    auto wasHolding = std::exchange(isHolding, isHeld);
    auto wantsBrake = IsDown(Key::Space);
    if (wantsBrake != std::exchange(isBraking, wantsBrake)) input.ChangeBrakingForceInput(wantsBrake ? 1 : 0);

    if (auto wheel = Wheel()) {
        if (isHeld && (wheel->currentGear == 0) == (wanted.y > 0)) wheel->ChangeGearButton();
        if (isHeld != wasHolding) {
            wheel->wheelBeingHeld = isHeld;
            wheel->OnChangingSteeringWheelHoldEvent.Run(isHeld);
        }
        // Until a finger takes it, or it stands straight again.
        isTurning =
            wanted.x != 0 || isHeld || (isTurning && !wheel->wheelBeingHeld && wheel->wheelAngle != 0);
        if (isTurning)
            wheel->wheelAngle = Turned(wheel->GetClampedValue(), wanted.x) * wheel->maximumSteeringAngle;
        return;
    }
    if (isHeld) input.ChangeGearInput(wanted.y > 0 ? 1 : -1);
    if (isHeld != wasHolding) input.ChangeIsSteeringWheelHold(isHeld);
    auto turned = Turned(steering, wanted.x);
    if (turned != std::exchange(steering, turned)) input.ChangeSteerValue(turned);
}

/// As the buttons on the screen allow it: a lesson may keep him in or out.
void KeyboardControls::GetInOrOut(GameInput& input) const {
    if (PlayerInteraction::PlayerInVehicle()) {
        auto button = window ? window->getOUTButton : nullptr;
        if (!button || button->IsActive()) input.ChangeGetOUTInput(true);
        return;
    }
    auto player = Player::Instance->Get();
    if (!player) return;
    auto far = [&](const ButtonVehicle* button) {
        return (button->Owner().Position() - player->Owner().Position()).Length();
    };
    auto buttons = World::Current().FindAll<ButtonVehicle>();
    std::erase_if(buttons, [](auto button) { return !button->CanGetIn(); });
    auto nearest = std::ranges::min_element(buttons, {}, far);
    if (nearest != buttons.end()) (*nearest)->OnClick();
}

void RegisterKeyboardControls(TypeRegistry& types) {
    AddComponent<KeyboardControls>(types, "Game.KeyboardControls");
}

}  // namespace Game
