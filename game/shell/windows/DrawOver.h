#pragma once

#include "sdk/ui/Window.h"

namespace Game {

/// Changes the drawing order so that `window` covers `other`, if both are on the same canvas. Does nothing if
/// `other` is hidden, because a hidden window may lie above windows that have to stay on top.
void DrawOver(Veltrane::UI::Window& window, const Veltrane::UI::Window* other);
void DrawOverAll(Veltrane::UI::Window& window);  ///< makes `window` cover all others on its canvas

}  // namespace Game
