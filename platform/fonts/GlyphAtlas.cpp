#include "platform/fonts/GlyphAtlas.h"

#include <algorithm>

namespace platform {

Rect GlyphAtlas::Place::Share(int width, int height) const {
    auto across = float(picture->Width()), down = float(picture->Height());
    return {float(x) / across, float(y) / down, float(width) / across, float(height) / down};
}

GlyphAtlas::Place GlyphAtlas::Add(int width, int height, const uint8_t* alpha, int pitch) {
    auto place = FindRoom(width, height);
    auto pixels = place.picture->Change();
    for (int row = 0; row < height; ++row) {
        auto from = alpha + ptrdiff_t(row) * pitch;
        auto to = pixels.data() + (size_t(place.y + row) * place.picture->Width() + place.x) * 4;
        for (int column = 0; column < width; ++column) to[column * 4 + 3] = from[column];
    }
    return place;
}

GlyphAtlas::Place GlyphAtlas::FindRoom(int width, int height) {
    if (picture && x + width + Gap > picture->Width()) {
        x = Gap;
        row += rowHeight + Gap;
        rowHeight = 0;
    }
    if (!picture || x + width + Gap > picture->Width() || row + height + Gap > picture->Height()) {
        picture =
            std::make_shared<Picture>(std::max(Side, width + 2 * Gap), std::max(Side, height + 2 * Gap));
        auto pixels = picture->Change();
        for (size_t i = 0; i < pixels.size(); ++i) pixels[i] = i % 4 == 3 ? 0 : 255;
        x = row = Gap;
        rowHeight = 0;
    }
    Place place{picture, x, row};
    x += width + Gap;
    rowHeight = std::max(rowHeight, height);
    return place;
}

}  // namespace platform
