#pragma once

#include "game/base/Namespaces.h"
#include "platform/canvas/PointerEvent.h"

namespace Game {

class EmoteWheel;

/// A part of the screen that stands for a gesture, or for the middle of the wheel.
class EmoteWheelArea : public Component, public HoverHandler, public ClickHandler {
public:
    static void Describe(TypeBuilder<EmoteWheelArea>& type);

    Ref<EmoteWheel> _emoteWheel;  ///< the one around it when it is not set
    int32_t AreaID = 0;           ///< 0 top, 1 down, 2 right, 3 left, 4 the middle

    void OnCreate() override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
};

}  // namespace Game
