#pragma once

#include "platform/canvas/DrawList.h"
#include "platform/desktop/Graphics.h"
#include "platform/desktop/PictureTextures.h"

namespace platform {

/// Draws the canvases of the user interface over the current framebuffer.
class CanvasPainter {
public:
    CanvasPainter();
    void Paint(const DrawList& list, PictureTextures& textures, int width, int height);

private:
    void Upload(const DrawList& list);

    Shader shader;
    GraphicsObject layout, vertices, indices;
    uint64_t painted = 0;  ///< version of the draw list that was uploaded last
};

}  // namespace platform
