#pragma once

#include <memory>

#include "platform/desktop/Graphics.h"
#include "platform/pictures/Picture.h"

namespace platform {

/// Something to paint on. It is there without a window on a screen, too, and keeps what was painted.
class Surface {
public:
    /// Makes room for so many pixels, with depth. Several samples for each give smooth edges.
    void Resize(int width, int height, int samples);
    int Width() const { return width; }
    int Height() const { return height; }
    unsigned Frame() const { return frame; }

    /// Stretches it over all of another one, or of the window's.
    void CopyTo(unsigned otherFrame, int otherWidth, int otherHeight) const;
    std::shared_ptr<Picture> Read() const;  ///< of one with a single sample

private:
    int width = 0, height = 0, samples = 0;
    GraphicsName frame, color, depth;
    std::unique_ptr<Surface> smooth;  ///< one sample made of several
};

}  // namespace platform
