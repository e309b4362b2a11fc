#include "platform/pictures/Picture.h"

#include <png.h>
#include <turbojpeg.h>

namespace platform {
namespace {

/// The greatest width and height, in pixels, that graphics cards accept. Checked before memory is allocated,
/// because a damaged file may claim any size.
constexpr int LargestSide = 8192;

bool IsFit(int64_t width, int64_t height) {
    return width > 0 && height > 0 && width <= LargestSide && height <= LargestSide;
}

std::shared_ptr<Picture> DecodePng(std::span<const std::byte> file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    std::unique_ptr<png_image, decltype(&png_image_free)> cleanup(&image, &png_image_free);
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return nullptr;
    if (!IsFit(image.width, image.height)) return nullptr;
    image.format = PNG_FORMAT_RGBA;
    auto picture = std::make_shared<Picture>(static_cast<int>(image.width), static_cast<int>(image.height));
    auto isRead = png_image_finish_read(&image, nullptr, picture->Change().data(), 0, nullptr);
    return isRead ? picture : nullptr;
}

std::shared_ptr<Picture> DecodeJpeg(std::span<const std::byte> file) {
    std::unique_ptr<void, decltype(&tjDestroy)> decoder(tjInitDecompress(), &tjDestroy);
    auto bytes = reinterpret_cast<const unsigned char*>(file.data());
    int width = 0, height = 0, sampling = 0, colors = 0;
    if (!decoder ||
        tjDecompressHeader3(decoder.get(), bytes, file.size(), &width, &height, &sampling, &colors) != 0 ||
        !IsFit(width, height)) {
        return nullptr;
    }
    auto picture = std::make_shared<Picture>(width, height);
    // Limit the number of scans: a small file may contain countless ones, and each takes as long as decoding
    // a whole picture.
    auto rules = TJFLAG_LIMITSCANS | TJFLAG_STOPONWARNING;
    auto result = tjDecompress2(decoder.get(), bytes, file.size(), picture->Change().data(), width, 0, height,
                                TJPF_RGBA, rules);
    return result == 0 ? picture : nullptr;
}

}  // namespace

std::shared_ptr<Picture> Picture::Decode(std::span<const std::byte> file) {
    constexpr std::byte JpegStart[] = {std::byte{0xFF}, std::byte{0xD8}};
    auto isJpeg = file.size() > 2 && std::equal(std::begin(JpegStart), std::end(JpegStart), file.begin());
    return isJpeg ? DecodeJpeg(file) : DecodePng(file);
}

std::vector<std::byte> Picture::EncodePng() const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width);
    image.height = static_cast<png_uint_32>(height);
    image.format = PNG_FORMAT_RGBA;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::vector<std::byte> file(size);
    auto isWritten = png_image_write_to_memory(&image, file.data(), &size, 0, pixels.data(), 0, nullptr);
    file.resize(isWritten ? size : 0);
    return file;
}

}  // namespace platform
