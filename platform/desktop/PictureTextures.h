#pragma once

#include <vector>

#include "platform/desktop/DeviceCopies.h"
#include "platform/desktop/Graphics.h"
#include "platform/pictures/Picture.h"

namespace platform {

/// Textures on the graphics card, created from pictures. Their colours are multiplied by alpha.
class PictureTextures {
public:
    PictureTextures();
    /// The OpenGL name of the picture's texture, updated if the picture has changed. For null it is a white
    /// texture.
    unsigned Of(const std::shared_ptr<Picture>& picture);
    /// Deletes the textures of deleted pictures. Call it once per frame.
    void DeleteExpired() { copies.DeleteExpired(); }

private:
    struct Copy {
        GraphicsObject texture;
        uint32_t version = 0;
    };
    void Upload(const Picture& picture, Copy& copy);

    GraphicsObject white;  ///< a single pixel, for plain colours
    DeviceCopies<Picture, Copy> copies;
    std::vector<uint8_t> scratch;
};

}  // namespace platform
