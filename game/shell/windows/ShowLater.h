#pragma once

#include "sdk/ui/UIElement.h"

namespace Game {

/// Shows the window after `seconds` of real time, if it still exists then. Does nothing if `window` is null.
void ShowLater(Veltrane::UI::UIElement* window, float seconds);

}  // namespace Game
