#pragma once

#include <vector>

#include "platform/canvas/DrawList.h"
#include "platform/desktop/DeviceCopies.h"
#include "platform/desktop/Graphics.h"

namespace platform {

/// Paints canvases over what is there.
class CanvasPainter {
public:
    CanvasPainter();
    void Paint(const DrawList& list, int width, int height);

private:
    struct Copy {
        GraphicsName texture;
        uint32_t version = 0;
    };
    unsigned TextureOf(const std::shared_ptr<Picture>& picture);
    void Upload(const Picture& picture, Copy& copy);
    void Upload(const DrawList& list);

    Shader shader;
    GraphicsName layout, vertices, indices;
    uint64_t painted = 0;  ///< the list's version that the card has
    GraphicsName white;    ///< a single pixel, for plain colours
    DeviceCopies<Picture, Copy> copies;
    std::vector<uint8_t> scratch;
};

}  // namespace platform
