#pragma once

#include "platform/canvas/Graphic.h"

namespace platform::Elements {

/// Background, border and margins of an element, see Element::SetFrame(). Lengths are in the canvas's units.
struct Frame {
    Color fill{0, 0, 0, 0}, borderColor{0, 0, 0, 1};
    float border = 0;         ///< width of the border
    float radius = 0;         ///< of the corners
    float margin = 0;         ///< free space outside the border
    Vector2 padding;          ///< free space inside the border: x at the left and right, y above and below
    bool isClipping = false;  ///< cuts off what reaches beyond the frame
};

/// Holds an element's body and paints the frame around it.
class FrameArea : public Graphic {
public:
    static FrameArea& Make(SceneObject& room);  ///< adds a new child to `room`, with a FrameArea
    void Show(const Frame& newFrame, SceneObject& body);
    void Paint(Brush& brush) override;

private:
    Frame frame;
};

}  // namespace platform::Elements
