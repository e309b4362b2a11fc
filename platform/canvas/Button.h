#pragma once

#include "platform/canvas/ElementGroup.h"
#include "platform/canvas/Graphic.h"
#include "platform/canvas/PointerEvent.h"
#include "platform/scene/AuthoredCalls.h"

namespace platform {

/// Something to press. It tints the graphic of its object, so that one sees what it is up to.
class Button : public Component,
               public PressHandler,
               public ReleaseHandler,
               public ClickHandler,
               public HoverHandler,
               public SubmitHandler,
               public GroupFollower {
public:
    static void Describe(TypeBuilder<Button>& type);

    AuthoredCalls calls;  ///< run first
    Signal<> Clicked;

    bool IsInteractable() const { return isInteractable; }
    void SetInteractable(bool value);

    Color normal, hovered{0.92f, 0.92f, 0.92f, 1}, pressed{0.75f, 0.75f, 0.75f, 1},
        disabled{0.75f, 0.75f, 0.75f, 0.5f};
    float fadeTime = 0.1f;  ///< seconds

    void OnPress(PointerEvent& event) override;
    void OnRelease(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerLeave(PointerEvent& event) override;
    void OnSubmit() override;
    void OnGroupChange() override { ShowState(fadeTime); }

    void OnEnable() override;

private:
    bool Reacts() const;
    void Click();
    void ShowState(float seconds);

    bool isInteractable = true;
    bool isPressed = false, isHovered = false;
};

}  // namespace platform
