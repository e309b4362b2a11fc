#pragma once

#include "platform/canvas/DrawList.h"
#include "platform/desktop/Graphics.h"
#include "platform/desktop/PictureTextures.h"

namespace platform {

/// Paints canvases over what is there.
class CanvasPainter {
public:
    CanvasPainter();
    void Paint(const DrawList& list, PictureTextures& textures, int width, int height);

private:
    void Upload(const DrawList& list);

    Shader shader;
    GraphicsName layout, vertices, indices;
    uint64_t painted = 0;  ///< the list's version that the card has
};

}  // namespace platform
