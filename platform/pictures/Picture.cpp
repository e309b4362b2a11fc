#include "platform/pictures/Picture.h"

#include <algorithm>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STBI_MAX_DIMENSIONS 8192  // what a graphics card takes; a small file may claim any size
#include <stb/stb_image.h>

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#include <stb/stb_image_write.h>

namespace platform {

std::shared_ptr<Picture> Picture::Decode(std::span<const std::byte> file) {
    int width = 0, height = 0, channels = 0;
    std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> pixels(
        stbi_load_from_memory(reinterpret_cast<const stbi_uc*>(file.data()), int(file.size()), &width,
                              &height, &channels, STBI_rgb_alpha),
        &stbi_image_free);
    if (!pixels) return nullptr;
    auto picture = std::make_shared<Picture>(width, height);
    std::copy_n(pixels.get(), picture->pixels.size(), picture->pixels.begin());
    return picture;
}

std::vector<std::byte> Picture::EncodePng() const {
    std::vector<std::byte> file;
    auto append = [](void* target, void* data, int size) {
        auto& file = *static_cast<std::vector<std::byte>*>(target);
        auto bytes = static_cast<const std::byte*>(data);
        file.insert(file.end(), bytes, bytes + size);
    };
    stbi_write_png_to_func(append, &file, width, height, STBI_rgb_alpha, pixels.data(),
                           width * STBI_rgb_alpha);
    return file;
}

}  // namespace platform
