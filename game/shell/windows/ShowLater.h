#pragma once

#include "sdk/ui/UIElement.h"

namespace Game {

/// Shows the window after so many seconds of real time, if it still exists then. Null is allowed.
void ShowLater(Veltrane::UI::UIElement* window, float seconds);

}  // namespace Game
