#pragma once

#include "game/base/Namespaces.h"
#include "platform/canvas/PointerEvent.h"

namespace Game {

/// Base of objects on a canvas that react as soon as they are pressed.
class UIClickable : public Component, public PressHandler {
public:
    static void Describe(TypeBuilder<UIClickable>&) {}
    virtual void OnPressed() = 0;
    void OnPress(PointerEvent&) override { OnPressed(); }
};

}  // namespace Game

namespace TolvarinStudio::UIUtils {

/// Base of objects on a canvas that react when the mouse button or finger is released over them.
class UIClickable : public platform::Component, public platform::ClickHandler {
public:
    static void Describe(platform::TypeBuilder<UIClickable>& type);
    bool interactable = true;
    virtual void OnPointerDownOverride() = 0;
    void OnPointerClick(platform::PointerEvent&) override {
        if (interactable) OnPointerDownOverride();
    }
};

}  // namespace TolvarinStudio::UIUtils
