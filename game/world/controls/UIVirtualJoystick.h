#pragma once

#include <vector>

#include "game/base/Stored.h"
#include "game/base/TutorialStep.h"
#include "game/world/controls/Holder.h"
#include "platform/canvas/PointerEvent.h"
#include "platform/canvas/Rectangle.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// A joystick on the screen: a finger pulls its knob out of the middle.
class UIVirtualJoystick : public Component,
                          public PressHandler,
                          public ReleaseHandler,
                          public DragHandler,
                          public ITutorialStepReceiver {
public:
    static void Describe(TypeBuilder<UIVirtualJoystick>& type);

    static inline const StoredFlag TutorialCompleted{"Tutorial_UIVirtualJoystick_Completed", FlagForm::One};

    Ref<Rectangle> containerRect, handleRect;
    float joystickRange = 50;  ///< how far the knob moves at most, in the canvas's units
    float magnitudeMultiplier = 1;
    bool invertXOutputValue = false, invertYOutputValue = false;
    /// Runs with a Vector2: how far the knob is pulled. Its length is 1 when the knob reaches
    /// joystickRange, and more if the finger is further out.
    AuthoredCalls joystickOutputEvent;
    AuthoredCalls onPointerDownEvent, onPointerUpEvent;
    bool showTutorialOnStart = false;
    std::vector<Ref<SceneObject>> tutorialContent;

    void ShowTutorial();
    void ShowJoystickAnimation();
    void HideJoystickAnimation();
    void OnTutorialStepStart(const TutorialStep& step) override;
    void OnTutorialStepEnd(const TutorialStep& step) override;

    /// Lets the keyboard pull the knob; zero lets go. Does nothing while a finger holds it.
    void Pull(Vector2 by);

    void OnPress(PointerEvent& event) override;
    void OnRelease(PointerEvent& event) override;
    void OnDragPrepare(PointerEvent& event) override { event.needsDragStart = false; }
    void OnDrag(PointerEvent& event) override;

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    static Routine Swing(UIVirtualJoystick& self);
    void PutHandle(Vector2 at);
    void BeginHold();
    void PullTo(Vector2 by);
    void Rest();
    void StopSwinging();

    Holder holder;
    Vector2 pulledByKeys;
    bool isSwinging = false;  ///< the knob moves up and down to show how to use it
};

}  // namespace Game
