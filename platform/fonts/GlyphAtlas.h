#pragma once

#include <memory>

#include "platform/core/Math.h"
#include "platform/pictures/Picture.h"

namespace platform {

/// Finds room for letters in pictures: rows from the top down, each as high as its highest letter, and a new
/// picture when one is full.
class GlyphAtlas {
public:
    struct Place {
        std::shared_ptr<Picture> picture;
        int x, y;  ///< from the upper left corner
        Rect Share(int width, int height) const;
    };
    /// The alpha of the letter's pixels, row by row from the top, with so many bytes from row to row.
    Place Add(int width, int height, const uint8_t* alpha, int pitch);

private:
    static constexpr int Side = 1024;
    static constexpr int Gap = 1;  ///< keeps the neighbours out when a picture is drawn smoothed

    Place FindRoom(int width, int height);

    std::shared_ptr<Picture> picture;
    int x = 0, row = 0, rowHeight = 0;
};

}  // namespace platform
