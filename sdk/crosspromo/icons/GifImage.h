#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/pictures/Picture.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// One picture of a GIF on its whole canvas, the bottom row first.
struct GifImage {
    using Pixels = std::vector<uint32_t>;  ///< in memory: red, green, blue, alpha, a byte each

    int32_t width = 0, height = 0;
    int32_t delayInMilliseconds = 0;
    std::shared_ptr<Pixels> rawImage;

    GifImage Clone() const;  ///< with pixels of its own
    std::shared_ptr<Picture> CreateTexture() const;
};

}  // namespace Veltrane::CrossPromo
