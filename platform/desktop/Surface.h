#pragma once

#include <memory>

#include "platform/desktop/Graphics.h"
#include "platform/pictures/Picture.h"

namespace platform {

/// An image on the graphics card to draw into, with a depth buffer. It also works without a visible window.
class Surface {
public:
    /// Sets the size in pixels, and the number of samples per pixel, which smooth the edges (0: no
    /// smoothing). Clears the image, unless all three values are the same as before. Throws
    /// std::runtime_error if the graphics driver has no memory left.
    void Resize(int width, int height, int samples);
    int Width() const { return width; }
    int Height() const { return height; }
    unsigned Frame() const { return frame; }  ///< the name of the OpenGL framebuffer

    /// Copies the image to another framebuffer and scales it to that size. Framebuffer 0 is the window's.
    void CopyTo(unsigned otherFrame, int otherWidth, int otherHeight) const;
    std::shared_ptr<Picture> Read() const;  ///< copies the pixels; works only with 0 samples

private:
    int width = 0, height = 0, samples = 0;
    GraphicsObject frame, color, depth;
    std::unique_ptr<Surface> smooth;  ///< receives the average of the samples; null for 0 samples
};

}  // namespace platform
