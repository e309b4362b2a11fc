#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "platform/core/Math.h"

namespace platform {

/// Pixels in memory: red, green, blue, alpha, a byte each, the top row first. Whoever shows it keeps a copy
/// of its own and renews that when the version has changed.
class Picture {
public:
    Picture(int width, int height) : width(width), height(height), pixels(size_t(width) * height * 4) {}
    /// A PNG or JPEG file; none when it is damaged.
    static std::shared_ptr<Picture> Decode(std::span<const std::byte> file);
    std::vector<std::byte> EncodePng() const;

    int Width() const { return width; }
    int Height() const { return height; }
    std::span<const uint8_t> Pixels() const { return pixels; }
    uint32_t Version() const { return version; }
    std::span<uint8_t> Change() {
        ++version;
        return pixels;
    }

    /// How far the corners reach in from left, bottom, right and top when it is stretched as a frame.
    Vector4 border;

private:
    int width, height;
    std::vector<uint8_t> pixels;
    uint32_t version = 1;
};

}  // namespace platform
