#pragma once

#include <array>

#include "platform/canvas/DrawList.h"
#include "platform/fonts/Font.h"

namespace platform {

/// Puts a graphic into its canvas's picture. Places are given as seen from the pivot of the graphic's
/// rectangle.
class Brush {
public:
    using Corners = std::array<Vector2, 4>;  ///< in order around the quad

    /// The share of the picture has its y from the top row down, see Glyph::inAtlas.
    void Draw(const Rect& place, const Color& color, const std::shared_ptr<Picture>& picture = nullptr,
              const Rect& inPicture = {0, 0, 1, 1});
    void Draw(const Corners& places, const Corners& inPicture, const Color& color,
              const std::shared_ptr<Picture>& picture);

    /// A letter of a size that was asked for in pixels: kept crisp where nothing turns or scales the graphic.
    void DrawLetter(Vector2 pen, const Glyph& glyph, const Color& color);
    float PixelsPerUnit() const { return pixelsPerUnit; }  ///< of the canvas
    bool Reaches(const Rect& place) const;                 ///< whether anything there could be seen

private:
    friend class Canvas;
    Brush(DrawList& list, float pixelsPerUnit) : list(list), pixelsPerUnit(pixelsPerUnit) {}
    void MoveTo(const Matrix4& toScreen, const Color& newTint, const CanvasClip& newClip);
    void DrawOnScreen(const Corners& pixels, const Corners& inPicture, const Color& color,
                      const std::shared_ptr<Picture>& picture);
    Vector2 OnScreen(Vector2 place) const {
        return {origin.x + right.x * place.x + up.x * place.y, origin.y + right.y * place.x + up.y * place.y};
    }

    DrawList& list;
    float pixelsPerUnit;
    Vector2 origin, right, up;  ///< the pivot, and a unit each way, in pixels
    Color tint;
    CanvasClip clip;
    bool isPlain = true;  ///< neither turned nor scaled
};

}  // namespace platform
