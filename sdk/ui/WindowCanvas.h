#pragma once

#include "platform/canvas/Canvas.h"
#include "sdk/ui/SafeArea.h"

namespace Veltrane::UI {

/// A canvas for windows, made from its configuration, and the part of it that windows may fill.
class WindowCanvas {
public:
    WindowCanvas(SceneObject& parent, const CanvasConfiguration& configuration, const UIConfigNode& config);

    SceneObject& Object() const { return canvas->Owner(); }
    platform::Canvas& Canvas() const { return *canvas; }
    SceneObject& WindowsRoot() const { return *windowsRoot; }  ///< named "SafeArea"
    bool IsShrank() const { return isShrank; }

    void Fit();  ///< to the screen as it is now

private:
    CanvasConfiguration configuration;  ///< its own: a patch renews the list that it came from
    const UIConfigNode& config;
    Ref<platform::Canvas> canvas;
    Ref<SceneObject> windowsRoot;
    bool isShrank = false;
};

}  // namespace Veltrane::UI
