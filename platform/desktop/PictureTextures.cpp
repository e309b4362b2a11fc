#include "platform/desktop/PictureTextures.h"

#include <epoxy/gl.h>

namespace platform {
namespace {

GraphicsObject MakeTexture() {
    GraphicsObject texture(GraphicsObject::Kind::Texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return texture;
}

}  // namespace

PictureTextures::PictureTextures() : white(MakeTexture()) {
    constexpr uint8_t Pixel[] = {255, 255, 255, 255};
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, Pixel);
}

unsigned PictureTextures::Of(const std::shared_ptr<Picture>& picture) {
    if (!picture) return white;
    auto& copy = copies.Of(picture);
    if (copy.version != picture->Version()) Upload(*picture, copy);
    return copy.texture;
}

void PictureTextures::Upload(const Picture& picture, Copy& copy) {
    // Multiplies colours by alpha. Otherwise the colours of transparent pixels would show at the edges when
    // the picture is scaled.
    auto pixels = picture.Pixels();
    scratch.resize(pixels.size());
    for (size_t i = 0; i < pixels.size(); i += 4) {
        auto alpha = pixels[i + 3];
        for (size_t part = 0; part < 3; ++part) {
            scratch[i + part] = static_cast<uint8_t>((pixels[i + part] * alpha + 127) / 255);
        }
        scratch[i + 3] = alpha;
    }

    auto isNew = !copy.texture;
    if (isNew) copy.texture = MakeTexture();
    copy.version = picture.Version();
    glBindTexture(GL_TEXTURE_2D, copy.texture);
    if (isNew) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, picture.Width(), picture.Height(), 0, GL_RGBA,
                     GL_UNSIGNED_BYTE, scratch.data());
        // Mipmaps make small icons look smooth. Pictures with a border get none: they are frames, and their
        // edges would be blurred.
        if (picture.border == Vector4{}) {
            glGenerateMipmap(GL_TEXTURE_2D);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
        }
    } else {  // the picture changes often, like a video: mipmaps would take too long
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, picture.Width(), picture.Height(), GL_RGBA, GL_UNSIGNED_BYTE,
                        scratch.data());
    }
}

}  // namespace platform
