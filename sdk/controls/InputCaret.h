#pragma once

#include <vector>

#include "platform/canvas/Graphic.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

/// Draws the caret or the selection of an InputField, behind its text.
class InputCaret : public Graphic {
public:
    InputCaret() { SetFeelsTouches(false); }
    void Show(std::vector<Rect> newAreas, const platform::Color& newColor);
    void Paint(Brush& brush) override;

private:
    std::vector<Rect> areas;
};

}  // namespace Veltrane::UI
