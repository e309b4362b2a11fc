#include "game/world/controls/SteeringWheel.h"

#include <algorithm>
#include <cmath>

#include "game/base/Show.h"
#include "game/base/Smoothing.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"
#include "sdk/effects/Effect.h"

namespace Game {
namespace {

const StoredInt HintDone{"ShowSteeringTutorial"};
constexpr int32_t Done = 5;

}  // namespace

bool SteeringWheel::ShowSteeringTutorial() { return HintDone == 0; }
void SteeringWheel::SetShowSteeringTutorial(bool value) { HintDone = value ? 0 : Done; }

void SteeringWheel::Describe(TypeBuilder<SteeringWheel>& type) {
    using T = SteeringWheel;
    type.Field<&T::CurrentSteerValueEvent>()
        .Field<&T::CurrentGearEvent>()
        .Field<&T::OnChangingSteeringWheelHoldEvent>()
        .Field<&T::OnDragEvent>()
        .Field<&T::OnPressEvent>()
        .Field<&T::OnReleaseEvent>()
        .Field<&T::maximumSteeringAngle>()
        .Field<&T::returnToCenterSpeed>()
        .Field<&T::steeringWheelGraphic>()
        .Field<&T::useAutomaticGearbox>()
        .Field<&T::currentGear>()
        .Field<&T::highlightedGears>()
        .Field<&T::brake>()
        .Field<&T::sensitive>()
        .Field<&T::tutorialObjects>()
        .Method("ChangeGearButton", &T::ChangeGearButton)
        .Method("Braking", &T::Braking);
}

void SteeringWheel::OnStart() {
    if (steeringWheelGraphic) {
        auto& graphic = steeringWheelGraphic->Owner();
        auto touch = graphic.Find<SteeringWheelTouch>();
        if (!touch) touch = graphic.Add<SteeringWheelTouch>();
        touch->wheel = this;
    }
    FindCenter();
    if (useAutomaticGearbox) ShowGear();
    ShowHint();
}

void SteeringWheel::FindCenter() {
    if (!steeringWheelGraphic) return;
    auto place = steeringWheelGraphic->Owner().Position();  // on a canvas, this is in pixels
    centerPoint = {place.x, place.y};
}

/// The angle between the top of the wheel and the finger, in degrees, multiplied by `sensitive`. It is
/// negative on the left, so that it doesn't jump when the finger passes the top.
float SteeringWheel::AngleOf(Vector2 pixel) const {
    auto angle = AngleBetween({0, 1}, pixel - centerPoint) * sensitive;
    return pixel.x < centerPoint.x ? -angle : angle;
}

bool SteeringWheel::Take(int who) {
    if (!holder.Take(who)) return false;
    wheelBeingHeld = true;
    OnPressEvent.Run();
    OnChangingSteeringWheelHoldEvent.Run(true);
    return true;
}

void SteeringWheel::Hold(bool value) {
    if (value) Take(Holder::Keyboard);
    if (!value && holder.Is(Holder::Keyboard)) LetGo();
}

void SteeringWheel::Press(const PointerEvent& event) {
    if (!Take(event.id)) return;
    FindCenter();
    wheelPrevAngle = AngleOf(event.position);
    SetShowSteeringTutorial(false);
    ShowHint();
}

void SteeringWheel::Drag(const PointerEvent& event) {
    constexpr float Nearest = 5;  // pixels; closer to the centre, a tiny movement would turn the wheel far
    if (!holder.Is(event.id)) return;
    FindCenter();
    auto angle = AngleOf(event.position);
    if (!ignoreFirst) {
        if ((event.position - centerPoint).Length() > Nearest)
            wheelAngle += std::remainder(angle - wheelPrevAngle, 360 * sensitive);
        wheelAngle = std::clamp(wheelAngle, -maximumSteeringAngle, maximumSteeringAngle);
    }
    wheelPrevAngle = angle;
    ignoreFirst = false;
    OnDragEvent.Run();
}

void SteeringWheel::Release(const PointerEvent& event) {
    if (!holder.Is(event.id)) return;
    Drag(event);
    LetGo();
}

void SteeringWheel::LetGo() {
    if (!holder.LetGo()) return;
    OnReleaseEvent.Run();
    wheelBeingHeld = false;
    OnChangingSteeringWheelHoldEvent.Run(false);
}

/// Hides the brake pedal in machines such as excavators: they stop when the player lets go of the wheel.
void SteeringWheel::OnEnable() {
    auto player = Player::Instance->Get();
    auto who = player ? player->playerInteraction.Get() : nullptr;
    SetActive(brake, !who || !who->_myVehicleDriver());
}

/// Resets the wheel when it is hidden, or the next car would drive off by itself.
void SteeringWheel::OnDisable() {
    if (Owner().IsEnding()) return;
    LetGo();
    if (currentGear == 0) ChangeGearButton();  // the next car starts in forward gear
    if (wheelAngle == 0) return;
    wheelAngle = 0;
    CurrentSteerValueEvent.Run(0.0f);
}

void SteeringWheel::OnFrame() {
    if (!wheelBeingHeld)
        wheelAngle = MoveTowards(wheelAngle, 0, returnToCenterSpeed * World().Time().Delta());
    if (steeringWheelGraphic) steeringWheelGraphic->Owner().SetLocalEuler({0, 0, -wheelAngle});
    CurrentSteerValueEvent.Run(GetClampedValue());
    CurrentGearEvent.Run(currentGear - 1);
}

void SteeringWheel::ChangeGearButton() {
    constexpr int32_t Forward = 2;
    currentGear = currentGear == 0 ? Forward : 0;
    ShowGear();
}

void SteeringWheel::ShowGear() { SetOneActive(highlightedGears, currentGear); }

void SteeringWheel::ShowHint() {
    if (tutorialObjects.empty()) return;
    auto isShown = ShowSteeringTutorial();
    SetAllActive(tutorialObjects, isShown);
    auto effect = steeringWheelGraphic ? steeringWheelGraphic->Find<Veltrane::Effects::Effect>() : nullptr;
    if (!effect) return;
    effect->SetEnabled(isShown);
    if (isShown) {
        effect->Play();
    } else {
        effect->Stop();
    }
}

void SteeringWheelTouch::OnPress(PointerEvent& event) {
    if (wheel) wheel->Press(event);
}
void SteeringWheelTouch::OnRelease(PointerEvent& event) {
    if (wheel) wheel->Release(event);
}
void SteeringWheelTouch::OnDrag(PointerEvent& event) {
    if (wheel) wheel->Drag(event);
}

void RegisterSteeringWheel(TypeRegistry& types) {
    AddComponent<SteeringWheel>(types, "Game.SteeringWheel");
    AddComponent<SteeringWheelTouch>(types, "Game.SteeringWheelTouch");
}

}  // namespace Game
