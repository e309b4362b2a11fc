#pragma once

#include "sdk/ui/Window.h"

namespace Game {

/// Moves the window directly above the other one, when it lies below that one on the same canvas. A hidden
/// one may lie anywhere, even above what has to stay on top.
void DrawOver(Veltrane::UI::Window& window, const Veltrane::UI::Window* other);
void DrawOverAll(Veltrane::UI::Window& window);  ///< that lie on its canvas

}  // namespace Game
