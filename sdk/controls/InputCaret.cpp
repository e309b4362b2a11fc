/*
 * Draws a list of rectangles in one colour, which serve as the caret or as the highlight of a
 * selection; an empty list hides both.
 */
#include "sdk/controls/InputCaret.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"

namespace Veltrane::UI {

void InputCaret::Show(std::vector<Rect> newAreas, const platform::Color& newColor) {
    // Comes before the comparison, because the colour can change while the areas stay the same.
    SetColor(newColor);
    if (areas == newAreas) return;
    areas = std::move(newAreas);
    ChangeLook();
}

void InputCaret::Paint(Brush& brush) {
    constexpr float FewestPixels = 2;  // pixels; at some positions, a thinner caret would be invisible
    for (auto area : areas) {
        // At 0.5 pixels per unit, a caret of width 1 becomes 4 units wide.
        area.width = std::max(area.width, FewestPixels / brush.PixelsPerUnit());
        brush.Draw(area, OwnColor());
    }
}

void RegisterInputCaret(TypeRegistry& types) {
    AddComponent<InputCaret, Graphic>(types, "Veltrane.UI.InputCaret");
}

}  // namespace Veltrane::UI
