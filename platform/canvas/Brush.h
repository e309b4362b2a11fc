#pragma once

#include <array>

#include "platform/canvas/DrawList.h"
#include "platform/fonts/Font.h"

namespace platform {

/// Draws the shapes of one graphic, see Graphic::Paint(). Places are relative to the pivot of the graphic's
/// rectangle, in the canvas's units.
class Brush {
public:
    using Corners = std::array<Vector2, 4>;  ///< the four corners of a quad, in order around it

    /// Fills a rectangle with the picture, multiplied by the colour, or with plain colour if the picture is
    /// null. `inPicture` is the used part of the picture, in shares of its size, with y from the top row
    /// down.
    void Draw(const Rect& place, const Color& color, const std::shared_ptr<Picture>& picture = nullptr,
              const Rect& inPicture = {0, 0, 1, 1});
    void Draw(const Corners& places, const Corners& inPicture, const Color& color,
              const std::shared_ptr<Picture>& picture);

    /// Draws a letter; `pen` is its start on the baseline. To get the glyph, pass Font::GlyphOf() the size in
    /// pixels, which is the size in units times PixelsPerUnit(). The letter is sharp unless the graphic is
    /// rotated or scaled.
    void DrawLetter(Vector2 pen, const Glyph& glyph, const Color& color);
    float PixelsPerUnit() const { return pixelsPerUnit; }  ///< pixels of the screen per unit of the canvas
    bool Reaches(const Rect& place) const;                 ///< false if the place is clipped completely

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
    /// In pixels: the position of the pivot, and the vectors for one unit to the right and one unit up.
    Vector2 origin, right, up;
    Color tint;
    CanvasClip clip;
    bool isPlain = true;  ///< neither rotated nor scaled: letters are aligned to whole pixels
};

}  // namespace platform
