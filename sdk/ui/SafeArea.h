#pragma once

#include "platform/canvas/Canvas.h"
#include "sdk/ui/UIConfigNode.h"

namespace Veltrane::UI {

/// How a canvas leaves room for notches, round corners and the home bar. Insets are in canvas units.
struct SafeAreaFit {
    bool isShrunk = false;
    /// Added to the reference resolution, so that the canvas has room for the design and the insets.
    Vector2 scalerPadding;
    Vector2 horizontal;  ///< inset from the left (x) and from the right (y)
    Vector2 vertical;    ///< inset from the top (x) and from the bottom (y)
    Vector2 referenceResolution;
    float matchWidthOrHeight = 0;
    CanvasScaling scaling{};  ///< the canvas's scaling that results from these values
};

/// Calculates the fit for the current screen and device.
SafeAreaFit CalculateSafeArea(const CanvasConfiguration& canvas, const UIConfigNode& config);

/// Calculates the fit for the alternative canvas called `canvasId`. Uses the main canvas if the name is empty
/// or "main", and also, with a logged warning, if there is no such canvas.
SafeAreaFit CalculateSafeArea(const std::string& canvasId, UIConfigNode& config);

}  // namespace Veltrane::UI
