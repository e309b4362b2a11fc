#pragma once

#include "platform/canvas/Canvas.h"
#include "sdk/ui/UIConfigNode.h"

namespace Veltrane::UI {

/// How a canvas gives way to notches, round corners and the home bar. Insets are in canvas units.
struct SafeAreaFit {
    bool isShrunk = false;
    Vector2 scalerPadding;  ///< added to the reference resolution
    Vector2 horizontal;     ///< inset from the left (x) and from the right (y)
    Vector2 vertical;       ///< inset from the top (x) and from the bottom (y)
    Vector2 referenceResolution;
    float matchWidthOrHeight = 0;
    CanvasScaling scaling{};  ///< what follows from all that
};

/// For the screen and the device as they are now.
SafeAreaFit CalculateSafeArea(const CanvasConfiguration& canvas, const UIConfigNode& config);

/// For the main canvas, or the alternative one of that name; an unknown name is a warning and means the main
/// one.
SafeAreaFit CalculateSafeArea(const std::string& canvasId, UIConfigNode& config);

}  // namespace Veltrane::UI
