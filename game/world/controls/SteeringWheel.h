#pragma once

#include <functional>
#include <vector>

#include "game/base/Stored.h"
#include "game/world/controls/Holder.h"
#include "platform/canvas/PointerEvent.h"
#include "platform/canvas/Rectangle.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// The steering wheel on the screen, which a finger turns, and the gear lever beside it.
class SteeringWheel : public Component {
public:
    static void Describe(TypeBuilder<SteeringWheel>& type);

    /// Whether to show how to steer. The stored "ShowSteeringTutorial" is 0 until the player has touched the
    /// wheel.
    static bool ShowSteeringTutorial();
    static void SetShowSteeringTutorial(bool value);

    AuthoredCalls CurrentSteerValueEvent;  ///< runs in each frame with a float from -1 (left) to 1
    AuthoredCalls CurrentGearEvent;        ///< runs in each frame with 1 (forward) or -1 (reverse)
    AuthoredCalls OnChangingSteeringWheelHoldEvent;
    AuthoredCalls OnDragEvent, OnPressEvent, OnReleaseEvent;
    std::function<void(float)> CurrentSteerValueEven1t;  ///< never called
    float maximumSteeringAngle = 200;                    ///< degrees
    float returnToCenterSpeed = 400;                     ///< degrees per second
    Ref<Rectangle> steeringWheelGraphic;
    Vector2 centerPoint;  ///< pixels on the screen
    float wheelAngle = 0, wheelPrevAngle = 0;
    bool wheelBeingHeld = false;
    bool useAutomaticGearbox = false;
    int32_t currentGear = 0;  ///< 0: reverse, 2: forward; 1 isn't used
    /// One for each value of currentGear; only that of the current gear is shown.
    std::vector<Ref<SceneObject>> highlightedGears;
    Ref<SceneObject> brake;  ///< the brake pedal; hidden in machines such as excavators
    float sensitive = 2;
    std::vector<Ref<SceneObject>> tutorialObjects;
    bool ignoreFirst = true;  ///< the first drag doesn't turn the wheel, it only stores the finger's angle

    void ChangeGearButton();
    void Braking() {}
    float GetClampedValue() const { return wheelAngle / maximumSteeringAngle; }

    /// Lets the keyboard hold the wheel or let go of it. While it holds the wheel, the caller sets
    /// wheelAngle.
    void Hold(bool value);
    bool IsTouched() const { return holder && !holder.Is(Holder::Keyboard); }

    // Called by SteeringWheelTouch when a finger touches the wheel's picture
    void Press(const PointerEvent& event);
    void Drag(const PointerEvent& event);
    void Release(const PointerEvent& event);

    void OnStart() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    bool Take(int who);
    void FindCenter();
    float AngleOf(Vector2 pixel) const;
    void ShowGear();
    void ShowHint();
    void LetGo();

    Holder holder;
};

/// Tells the SteeringWheel when its picture is touched. SteeringWheel::OnStart() adds this component to the
/// picture.
class SteeringWheelTouch : public Component, public PressHandler, public ReleaseHandler, public DragHandler {
public:
    static void Describe(TypeBuilder<SteeringWheelTouch>&) {}
    WeakRef<SteeringWheel> wheel;

    void OnPress(PointerEvent& event) override;
    void OnRelease(PointerEvent& event) override;
    void OnDragPrepare(PointerEvent& event) override { event.needsDragStart = false; }
    void OnDrag(PointerEvent& event) override;
};

}  // namespace Game
