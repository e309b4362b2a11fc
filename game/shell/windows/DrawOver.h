#pragma once

#include "sdk/ui/Window.h"

namespace Game {

/// Moves the window directly above `other`, if it lies below that one on the same canvas. Does nothing if
/// `other` is hidden, because a hidden window may lie above windows that have to stay on top.
void DrawOver(Veltrane::UI::Window& window, const Veltrane::UI::Window* other);
void DrawOverAll(Veltrane::UI::Window& window);  ///< above all windows on its canvas

}  // namespace Game
