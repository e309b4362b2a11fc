#pragma once

#include <functional>
#include <vector>

#include "game/base/Stored.h"
#include "game/world/controls/Holder.h"
#include "platform/canvas/PointerEvent.h"
#include "platform/canvas/Rectangle.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// A wheel to turn with a finger, and the lever beside it.
class SteeringWheel : public Component {
public:
    static void Describe(TypeBuilder<SteeringWheel>& type);

    /// "ShowSteeringTutorial" is 0 as long as nobody has steered.
    static bool ShowSteeringTutorial();
    static void SetShowSteeringTutorial(bool value);

    AuthoredCalls CurrentSteerValueEvent;  ///< with a float from -1 to 1, in every frame
    AuthoredCalls CurrentGearEvent;        ///< with 1 or -1, likewise
    AuthoredCalls OnChangingSteeringWheelHoldEvent;
    AuthoredCalls OnDragEvent, OnPressEvent, OnReleaseEvent;
    std::function<void(float)> CurrentSteerValueEven1t;
    float maximumSteeringAngle = 200;  ///< degrees
    float returnToCenterSpeed = 400;   ///< degrees per second
    Ref<Rectangle> steeringWheelGraphic;
    Vector2 centerPoint;  ///< on the screen
    float wheelAngle = 0, wheelPrevAngle = 0;
    bool wheelBeingHeld = false;
    bool useAutomaticGearbox = false;
    int32_t currentGear = 0;                         ///< 2 forward, 0 back
    std::vector<Ref<SceneObject>> highlightedGears;  ///< for each gear
    Ref<SceneObject> brake;                          ///< the pedal; machines, which need none, hide it
    float sensitive = 2;
    std::vector<Ref<SceneObject>> tutorialObjects;
    bool ignoreFirst = true;  ///< the first drag of all tells only where the finger is

    void ChangeGearButton();
    void Braking() {}
    float GetClampedValue() const { return wheelAngle / maximumSteeringAngle; }

    /// For a keyboard, which turns wheelAngle itself then.
    void Hold(bool value);
    bool IsTouched() const { return holder && !holder.Is(Holder::Keyboard); }

    // What a pointer does on the wheel's picture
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

/// Stands on the wheel's picture and passes on its touches.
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
