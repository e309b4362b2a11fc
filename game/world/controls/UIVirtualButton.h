#pragma once

#include "game/Namespaces.h"
#include "platform/canvas/PointerEvent.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// Tells as long as it is held.
class UIVirtualButton : public Component, public PressHandler, public ReleaseHandler, public ClickHandler {
public:
    static void Describe(TypeBuilder<UIVirtualButton>& type);

    AuthoredCalls buttonStateOutputEvent;  ///< with a bool
    AuthoredCalls buttonClickOutputEvent;

    void OnPress(PointerEvent& event) override;
    void OnRelease(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;

    void OnDisable() override;

private:
    void Tell(bool value);

    bool isHeld = false;
};

}  // namespace Game
