#pragma once

#include "game/base/Namespaces.h"
#include "platform/canvas/PointerEvent.h"

namespace Game {

/// Something that is used as soon as it is pressed.
class UIClickable : public Component, public PressHandler {
public:
    static void Describe(TypeBuilder<UIClickable>&) {}
    virtual void OnPressed() = 0;
    void OnPress(PointerEvent&) override { OnPressed(); }
};

}  // namespace Game

namespace TolvarinStudio::UIUtils {

/// Something that is used by a whole click, unless it is switched off.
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
