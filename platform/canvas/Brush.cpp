#include "platform/canvas/Brush.h"

#include <algorithm>
#include <cmath>

namespace platform {
namespace {

Brush::Corners CornersOf(const Rect& place) {
    return {
        {{place.x, place.y}, {place.x, place.Top()}, {place.Right(), place.Top()}, {place.Right(), place.y}}};
}

/// Returns the corners of a part of a picture, in the same order as CornersOf(). In pictures, y counts from
/// the top row down.
Brush::Corners InPicture(const Rect& share) {
    return {
        {{share.x, share.Top()}, {share.x, share.y}, {share.Right(), share.y}, {share.Right(), share.Top()}}};
}

bool IsOutside(const Brush::Corners& corners, const Rect& clip) {
    auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    return right <= clip.x || left >= clip.Right() || top <= clip.y || bottom >= clip.Top();
}

}  // namespace

void Brush::MoveTo(const Matrix4& toScreen, const Color& newTint, const CanvasClip& newClip) {
    auto& m = toScreen.m;
    origin = {m[12], m[13]};
    right = {m[0], m[1]};
    up = {m[4], m[5]};
    tint = newTint;
    clip = newClip;

    constexpr float Rounding = 1e-4f;
    auto isAbout = [&](float a, float b) { return std::abs(a - b) <= Rounding * pixelsPerUnit; };
    isPlain = isAbout(right.x, pixelsPerUnit) && isAbout(right.y, 0) && isAbout(up.x, 0) &&
              isAbout(up.y, pixelsPerUnit);
}

bool Brush::Reaches(const Rect& place) const {
    auto corners = CornersOf(place);
    for (auto& corner : corners) corner = OnScreen(corner);
    return !IsOutside(corners, clip.area);
}

void Brush::Draw(const Rect& place, const Color& color, const std::shared_ptr<Picture>& picture,
                 const Rect& inPicture) {
    Draw(CornersOf(place), InPicture(inPicture), color, picture);
}

void Brush::Draw(const Corners& places, const Corners& inPicture, const Color& color,
                 const std::shared_ptr<Picture>& picture) {
    DrawOnScreen({{OnScreen(places[0]), OnScreen(places[1]), OnScreen(places[2]), OnScreen(places[3])}},
                 inPicture, color, picture);
}

void Brush::DrawLetter(Vector2 pen, const Glyph& glyph, const Color& color) {
    if (!glyph.atlas) return;
    if (isPlain) {
        auto start = OnScreen(pen);
        Rect place{std::round(start.x) + glyph.box.x, std::round(start.y) + glyph.box.y, glyph.box.width,
                   glyph.box.height};
        DrawOnScreen(CornersOf(place), InPicture(glyph.inAtlas), color, glyph.atlas);
        return;
    }
    auto unitsPerPixel = 1 / pixelsPerUnit;
    Draw(Rect{pen.x + glyph.box.x * unitsPerPixel, pen.y + glyph.box.y * unitsPerPixel,
              glyph.box.width * unitsPerPixel, glyph.box.height * unitsPerPixel},
         color, glyph.atlas, glyph.inAtlas);
}

void Brush::DrawOnScreen(const Corners& pixels, const Corners& inPicture, const Color& color,
                         const std::shared_ptr<Picture>& picture) {
    auto shown = color * tint;
    if (shown.alpha <= 0 || IsOutside(pixels, clip.area)) return;
    CanvasVertex corners[4];
    for (size_t i = 0; i < 4; ++i) corners[i] = {pixels[i], inPicture[i], shown};
    list.AddQuad(picture, clip, corners);
}

}  // namespace platform
