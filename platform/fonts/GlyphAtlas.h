#pragma once

#include <memory>

#include "platform/core/Math.h"
#include "platform/pictures/Picture.h"

namespace platform {

/// Puts the pixels of many letters into one picture, in rows from the top down. When the picture is full, it
/// begins a new one.
class GlyphAtlas {
public:
    struct Place {
        std::shared_ptr<Picture> picture;
        int x, y;  ///< in pixels from the upper left corner
        /// Converts the place of a letter with this size in pixels to the form of Glyph::inAtlas.
        Rect Share(int width, int height) const;
    };
    /// `alpha` has one byte per pixel, row by row from the top. `pitch` is the distance between the starts of
    /// two rows, in bytes.
    Place Add(int width, int height, const uint8_t* alpha, int pitch);

private:
    /// Width and height of a picture, in pixels. A picture is larger only if a single letter needs it.
    static constexpr int Side = 1024;
    /// Free pixels around a letter, so that smoothing doesn't mix it with its neighbours.
    static constexpr int Gap = 1;

    Place FindRoom(int width, int height);

    std::shared_ptr<Picture> picture;
    /// Pixels: left edge of the next letter, upper edge of its row, and height of the row so far.
    int x = 0, row = 0, rowHeight = 0;
};

}  // namespace platform
