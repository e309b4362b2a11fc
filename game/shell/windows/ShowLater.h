#pragma once

#include "sdk/ui/UIElement.h"

namespace Game {

/// After so many seconds of real time, if it is still there; none is nothing to show.
void ShowLater(Veltrane::UI::UIElement* window, float seconds);

}  // namespace Game
