#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/pictures/Picture.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// One picture of a GIF file, with the size of the whole canvas. The pixels begin with the bottom row.
struct GifImage {
    using Pixels = std::vector<uint32_t>;  ///< one per pixel; its bytes are red, green, blue, alpha

    int32_t width = 0, height = 0;
    int32_t delayInMilliseconds = 0;
    std::shared_ptr<Pixels> rawImage;

    GifImage Clone() const;  ///< also copies the pixels
    std::shared_ptr<Picture> CreateTexture() const;
};

}  // namespace Veltrane::CrossPromo
