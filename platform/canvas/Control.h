#pragma once

#include "platform/canvas/ElementGroup.h"
#include "platform/canvas/Graphic.h"
#include "platform/canvas/PointerEvent.h"

namespace platform {

/// Base class of buttons and other controls. It shows its state by tinting the graphic of its object.
class Control : public Component,
                public PressHandler,
                public ReleaseHandler,
                public HoverHandler,
                public GroupFollower {
public:
    enum class State { Normal, Hovered, Pressed, Disabled };
    static void Describe(TypeBuilder<Control>& type);

    bool IsInteractable() const { return isInteractable; }
    void SetInteractable(bool value);
    bool Reacts() const;  ///< whether it is active, interactable, and not disabled by an ElementGroup

    Color normal, hovered{0.92f, 0.92f, 0.92f, 1}, pressed{0.75f, 0.75f, 0.75f, 1},
        disabled{0.75f, 0.75f, 0.75f, 0.5f};
    float fadeTime = 0.1f;  ///< seconds for the change from one colour to the next
    /// What the object's Image shows while the control is pressed. If null, the picture stays the same.
    std::shared_ptr<Picture> pressedPicture;

    void OnPress(PointerEvent& event) override;
    void OnRelease(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerLeave(PointerEvent& event) override;
    void OnGroupChange() override { ShowState(fadeTime); }

    void OnEnable() override;

protected:
    virtual State CurrentState() const;
    void ShowState(float seconds) { Show(CurrentState(), seconds); }
    void Show(State state, float seconds);

private:
    bool isInteractable = true;
    bool isPressed = false, isHovered = false;
};

}  // namespace platform
