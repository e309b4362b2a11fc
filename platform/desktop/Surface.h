#pragma once

#include <memory>

#include "platform/desktop/Graphics.h"
#include "platform/pictures/Picture.h"

namespace platform {

/// What a frame is painted on, with smooth edges, before the window shows it. It is there without a window on
/// a screen, too, and keeps the last frame.
class Surface {
public:
    void Begin(int width, int height);  ///< painting goes here from now on
    void ShowInWindow() const;
    std::shared_ptr<Picture> Read() const;

private:
    void Resize(int newWidth, int newHeight);
    void Smooth() const;  ///< makes one sample of several

    int width = 0, height = 0;
    GraphicsName sampledFrame, sampledColor, sampledDepth;  ///< several samples per pixel
    GraphicsName frame, color;                              ///< one
};

}  // namespace platform
