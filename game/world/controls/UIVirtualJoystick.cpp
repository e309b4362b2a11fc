#include "game/world/controls/UIVirtualJoystick.h"

#include <algorithm>
#include <cmath>

#include "game/base/Show.h"
#include "game/world/controls/TellIfThere.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {

void UIVirtualJoystick::Describe(TypeBuilder<UIVirtualJoystick>& type) {
    using T = UIVirtualJoystick;
    type.Field<&T::containerRect>()
        .Field<&T::handleRect>()
        .Field<&T::joystickRange>()
        .Field<&T::magnitudeMultiplier>()
        .Field<&T::invertXOutputValue>()
        .Field<&T::invertYOutputValue>()
        .Field<&T::joystickOutputEvent>()
        .Field<&T::onPointerDownEvent>()
        .Field<&T::onPointerUpEvent>()
        .Field<&T::showTutorialOnStart>()
        .Field<&T::tutorialContent>()
        .Method("ShowTutorial", &T::ShowTutorial)
        .Method("ShowJoystickAnimation", &T::ShowJoystickAnimation)
        .Method("HideJoystickAnimation", &T::HideJoystickAnimation);
}

void UIVirtualJoystick::OnStart() {
    if (!containerRect) containerRect = Find<Rectangle>();
    PutHandle({});
    ShowTutorial();
    CallLater("ShowTutorial", 1);
}

void UIVirtualJoystick::PutHandle(Vector2 at) {
    if (handleRect) handleRect->SetAnchoredPosition(at);
}

void UIVirtualJoystick::ShowTutorial() {
    if (!showTutorialOnStart || TutorialCompleted || holder) return;
    StopAllRoutines();
    SetAllActive(tutorialContent, true);
    ShowJoystickAnimation();
}

/// The knob swings whenever the joystick is visible, until the player touches it.
void UIVirtualJoystick::ShowJoystickAnimation() {
    isSwinging = handleRect;
    if (IsActive()) OnEnable();
}

void UIVirtualJoystick::OnEnable() {
    if (isSwinging) StartRoutine(Swing(*this));
}

Routine UIVirtualJoystick::Swing(UIVirtualJoystick& self) {
    constexpr float Way = 100, Quickness = 4;
    while (true) {
        auto time = static_cast<float>(self.World().Time().Time());
        self.PutHandle({0, Way * std::cos(Quickness * time) + Way});
        co_yield NextFrame();
    }
}

void UIVirtualJoystick::HideJoystickAnimation() {
    if (handleRect) {
        StopSwinging();
        PutHandle({});
    }
    SetAllActive(tutorialContent, false);
    TutorialCompleted = true;
}

void UIVirtualJoystick::StopSwinging() {
    isSwinging = false;
    StopAllRoutines();
}

void UIVirtualJoystick::OnTutorialStepStart(const TutorialStep& step) {
    if (step.name == TutorialStep::UseJoystick) ShowJoystickAnimation();
}
void UIVirtualJoystick::OnTutorialStepEnd(const TutorialStep& step) {
    if (step.name == TutorialStep::UseJoystick) HideJoystickAnimation();
}

void UIVirtualJoystick::OnPress(PointerEvent& event) {
    if (!holder.Take(event.id)) return;
    OnDrag(event);
    BeginHold();
}

void UIVirtualJoystick::BeginHold() {
    TellIfThere(onPointerDownEvent);
    StopSwinging();
}

void UIVirtualJoystick::Pull(Vector2 by) {
    if (by == Vector2{}) {
        if (holder.Is(Holder::Keyboard)) Rest();
        return;
    }
    auto isNew = holder.Take(Holder::Keyboard);
    if (isNew) BeginHold();
    if (holder.Is(Holder::Keyboard) && (isNew || by != pulledByKeys)) PullTo(pulledByKeys = by);
}

void UIVirtualJoystick::OnDrag(PointerEvent& event) {
    // The knob is pulled out fully when the finger is 1 / Reach of the container's size away from the middle.
    constexpr float Reach = 2.5f;
    auto at = containerRect && holder.Is(event.id) ? containerRect->FromScreen(event.position) : std::nullopt;
    if (!at) return;
    auto size = containerRect->Size();
    PullTo({at->x / size.x * Reach, at->y / size.y * Reach});
}

void UIVirtualJoystick::PullTo(Vector2 by) {
    PutHandle(by * (joystickRange / std::max(by.Length(), 1.0f)));
    TellIfThere(
        joystickOutputEvent,
        Vector2{invertXOutputValue ? -by.x : by.x, invertYOutputValue ? -by.y : by.y} * magnitudeMultiplier);
}

void UIVirtualJoystick::OnRelease(PointerEvent& event) {
    if (holder.Is(event.id)) Rest();
}

/// Lets go of the knob, because a control that is hidden while a finger holds it gets no OnRelease().
void UIVirtualJoystick::OnDisable() {
    if (!Owner().IsEnding()) Rest();
}

void UIVirtualJoystick::Rest() {
    if (!holder.LetGo()) return;
    TellIfThere(joystickOutputEvent, Vector2{});
    PutHandle({});
    TellIfThere(onPointerUpEvent);
}

void RegisterUIVirtualJoystick(TypeRegistry& types) {
    AddComponent<UIVirtualJoystick>(types, "Game.UIVirtualJoystick");
}

}  // namespace Game
