#pragma once

#include "platform/canvas/Canvas.h"
#include "sdk/ui/SafeArea.h"

namespace Veltrane::UI {

/// Creates a canvas for windows from a configuration, and on it an object that covers the safe area. The
/// windows are children of that object.
class WindowCanvas {
public:
    WindowCanvas(SceneObject& parent, const CanvasConfiguration& configuration, const UIConfigNode& config);

    SceneObject& Object() const { return canvas->Owner(); }
    platform::Canvas& Canvas() const { return *canvas; }
    SceneObject& WindowsRoot() const { return *windowsRoot; }  ///< parent of the windows, named "SafeArea"
    bool IsShrank() const { return isShrank; }

    void Fit();  ///< adapts the canvas to the current screen

private:
    CanvasConfiguration configuration;  ///< a copy, because a configuration patch may replace the original
    const UIConfigNode& config;
    Ref<platform::Canvas> canvas;
    Ref<SceneObject> windowsRoot;
    bool isShrank = false;
};

}  // namespace Veltrane::UI
