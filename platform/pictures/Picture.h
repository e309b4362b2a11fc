#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "platform/core/Math.h"

namespace platform {

/// An image in memory: red, green, blue and alpha, one byte each, the top row first. Code that draws a
/// picture keeps its own copy, such as a texture, and updates it when Version() has changed.
class Picture {
public:
    Picture(int width, int height) : width(width), height(height), pixels(size_t(width) * height * 4) {}
    /// Reads a PNG or JPEG file. Returns null if it is damaged or too large.
    static std::shared_ptr<Picture> Decode(std::span<const std::byte> file);
    std::vector<std::byte> EncodePng() const;  ///< empty on failure

    int Width() const { return width; }
    int Height() const { return height; }
    std::span<const uint8_t> Pixels() const { return pixels; }
    uint32_t Version() const { return version; }
    /// The pixels for writing. Call it again for each later change, as it also increases the version.
    std::span<uint8_t> Change() {
        ++version;
        return pixels;
    }

    /// Widths in pixels of the left, bottom, right and top border (x, y, z, w) that keep their size when the
    /// picture is stretched as a frame (nine-slice).
    Vector4 border;

private:
    int width, height;
    std::vector<uint8_t> pixels;
    uint32_t version = 1;
};

}  // namespace platform
