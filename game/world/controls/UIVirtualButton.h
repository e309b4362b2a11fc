#pragma once

#include "game/base/Namespaces.h"
#include "game/world/controls/Holder.h"
#include "platform/canvas/PointerEvent.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// A button on the screen that tells when it is pressed and let go. It stays pressed while the finger slides
/// away from it.
class UIVirtualButton : public Component,
                        public PressHandler,
                        public ReleaseHandler,
                        public ClickHandler,
                        public DragHandler {
public:
    static void Describe(TypeBuilder<UIVirtualButton>& type);

    AuthoredCalls buttonStateOutputEvent;  ///< runs with true when pressed, with false when let go
    AuthoredCalls buttonClickOutputEvent;

    void Hold(bool value);  ///< lets the keyboard press the button or let go of it

    void OnPress(PointerEvent& event) override;
    void OnRelease(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    // Does nothing, but must exist: otherwise the control around the button would take over the finger.
    void OnDrag(PointerEvent&) override {}

    void OnDisable() override;

private:
    void Take(int who);
    void Rest();

    Holder holder;
};

}  // namespace Game
