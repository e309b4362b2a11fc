#pragma once

#include <vector>

#include "platform/desktop/DeviceCopies.h"
#include "platform/desktop/Graphics.h"
#include "platform/pictures/Picture.h"

namespace platform {

/// Pictures on the graphics card, their colours multiplied by their alpha.
class PictureTextures {
public:
    PictureTextures();
    unsigned Of(const std::shared_ptr<Picture>& picture);  ///< white without one
    void LetGo() { copies.LetGo(); }                       ///< once per frame

private:
    struct Copy {
        GraphicsName texture;
        uint32_t version = 0;
    };
    void Upload(const Picture& picture, Copy& copy);

    GraphicsName white;  ///< a single pixel, for plain colours
    DeviceCopies<Picture, Copy> copies;
    std::vector<uint8_t> scratch;
};

}  // namespace platform
