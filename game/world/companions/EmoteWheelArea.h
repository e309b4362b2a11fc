#pragma once

#include "game/base/Namespaces.h"
#include "platform/canvas/PointerEvent.h"

namespace Game {

class EmoteWheel;

/// A part of an EmoteWheel that can be pointed at and clicked: one of its gestures, or the middle.
class EmoteWheelArea : public Component, public HoverHandler, public ClickHandler {
public:
    static void Describe(TypeBuilder<EmoteWheelArea>& type);

    Ref<EmoteWheel> _emoteWheel;  ///< if empty, the nearest EmoteWheel among its parents is used
    int32_t AreaID = 0;           ///< an EmoteWheel::Area: 0 top, 1 down, 2 right, 3 left, 4 middle

    void OnCreate() override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
};

}  // namespace Game
