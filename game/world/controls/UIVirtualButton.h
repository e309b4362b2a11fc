#pragma once

#include "game/base/Namespaces.h"
#include "game/world/controls/Holder.h"
#include "platform/canvas/PointerEvent.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// Tells as long as it is held, wherever the finger slides meanwhile.
class UIVirtualButton : public Component,
                        public PressHandler,
                        public ReleaseHandler,
                        public ClickHandler,
                        public DragHandler {
public:
    static void Describe(TypeBuilder<UIVirtualButton>& type);

    AuthoredCalls buttonStateOutputEvent;  ///< with a bool
    AuthoredCalls buttonClickOutputEvent;

    void Hold(bool value);  ///< for a keyboard: as if a finger did

    void OnPress(PointerEvent& event) override;
    void OnRelease(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnDrag(PointerEvent&) override {}  // or what it lies in would take the finger

    void OnDisable() override;

private:
    void Take(int who);
    void Rest();

    Holder holder;
};

}  // namespace Game
