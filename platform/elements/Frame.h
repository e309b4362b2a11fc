#pragma once

#include "platform/canvas/Graphic.h"

namespace platform::Elements {

/// What is around an element, when code and not its look says so. Lengths are in the canvas's units.
struct Frame {
    Color fill{0, 0, 0, 0}, borderColor{0, 0, 0, 1};
    float border = 0;  ///< its width, within the area
    float radius = 0;  ///< of the corners
    float margin = 0;  ///< that stays free outside
    Vector2 padding;   ///< likewise inside: left and right, above and below
    bool isClipping = false;
};

/// Holds an element's body and paints the frame around it.
class FrameArea : public Graphic {
public:
    static FrameArea& Make(SceneObject& room);
    void Show(const Frame& newFrame, SceneObject& body);
    void Paint(Brush& brush) override;

private:
    Frame frame;
};

}  // namespace platform::Elements
