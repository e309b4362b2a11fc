#include "sdk/crosspromo/icons/GifImage.h"

#include <cstring>

namespace Veltrane::CrossPromo {

GifImage GifImage::Clone() const {
    auto copy = *this;
    if (rawImage) copy.rawImage = std::make_shared<Pixels>(*rawImage);
    return copy;
}

std::shared_ptr<Picture> GifImage::CreateTexture() const {
    auto picture = std::make_shared<Picture>(width, height);
    auto row = static_cast<size_t>(width);
    auto to = picture->Change().data();
    for (auto y = static_cast<size_t>(height); y-- > 0; to += row * sizeof(uint32_t))
        std::memcpy(to, rawImage->data() + y * row, row * sizeof(uint32_t));
    return picture;
}

}  // namespace Veltrane::CrossPromo
