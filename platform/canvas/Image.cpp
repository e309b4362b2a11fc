#include "platform/canvas/Image.h"

#include <algorithm>
#include <cmath>

#include "platform/core/TypeRegistry.h"

namespace platform {

void DescribeType(TypeBuilder<Image::Kind>& type) {
    type.Row("Plain", Image::Kind::Plain)
        .Row("Sliced", Image::Kind::Sliced)
        .Row("Filled", Image::Kind::Filled);
}

void DescribeType(TypeBuilder<Image::Fit>& type) {
    type.Row("Stretch", Image::Fit::Stretch)
        .Row("Inside", Image::Fit::Inside)
        .Row("Cover", Image::Fit::Cover);
}

void DescribeType(TypeBuilder<Image::FillWay>& type) {
    type.Row("Horizontal", Image::FillWay::Horizontal)
        .Row("Vertical", Image::FillWay::Vertical)
        .Row("Radial", Image::FillWay::Radial);
}

void DescribeType(TypeBuilder<Image::Side>& type) {
    type.Row("Left", Image::Side::Left)
        .Row("Bottom", Image::Side::Bottom)
        .Row("Right", Image::Side::Right)
        .Row("Top", Image::Side::Top);
}

void Image::Describe(TypeBuilder<Image>& type) {
    type.Field<&Image::picture>()
        .Field<&Image::kind>()
        .Field<&Image::fit>()
        .Field<&Image::fillWay>()
        .Field<&Image::fillOrigin>()
        .Field<&Image::isClockwise>()
        .Field<&Image::showsWay>()
        .Field<&Image::fillAmount>();
}

void Image::SetPicture(std::shared_ptr<Picture> value) {
    if (picture == value) return;
    picture = std::move(value);
    ChangeLook();
}

void Image::SetStandIn(std::shared_ptr<Picture> value) {
    if (standIn == value) return;
    standIn = std::move(value);
    ChangeLook();
}

void Image::SetFillAmount(float value) {
    value = value > 0 ? std::min(value, 1.0f) : 0;
    if (fillAmount == value) return;
    fillAmount = value;
    if (kind == Kind::Filled) ChangeLook();
}

void Image::Paint(Brush& brush) {
    auto area = PaintedArea();
    if (!brush.Reaches(area)) return;
    if (kind == Kind::Sliced && Painted()) return PaintSliced(brush, area);
    if (kind == Kind::Filled && fillAmount < 1) return PaintFilled(brush, area);
    brush.Draw(area, OwnColor(), Painted(), PaintedShare());
}

Rect Image::PaintedArea() {
    auto area = Place().Area();
    auto& shown = Painted();
    if (fit != Fit::Inside || !shown || area.width <= 0 || area.height <= 0) return area;
    Vector2 size{static_cast<float>(shown->Width()), static_cast<float>(shown->Height())};
    size = size * std::min(area.width / size.x, area.height / size.y);
    auto center = area.Center();
    return {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
}

Rect Image::PaintedShare() {
    if (showsWay && Place().IsMirrored()) return {1, 0, -1, 1};
    auto room = Place().Size();
    auto& shown = Painted();
    if (fit != Fit::Cover || !shown || room.x <= 0 || room.y <= 0) return {0, 0, 1, 1};
    auto across = room.x / static_cast<float>(shown->Width());
    auto up = room.y / static_cast<float>(shown->Height());
    auto scale = std::max(across, up);
    Vector2 share{across / scale, up / scale};
    return {(1 - share.x) / 2, (1 - share.y) / 2, share.x, share.y};
}

void Image::PaintSliced(Brush& brush, const Rect& area) const {
    struct Cuts {
        // Two edges and two cuts between them divide each axis of the image into three parts.
        float place[4];  ///< distances of edges and cuts from the image's left or lower edge
        float share[4];  ///< the same places in the picture, as shares of its size
    };
    auto& shown = Painted();
    auto& border = shown->border;  // widths in pixels: left, bottom, right, top
    auto room = std::min(area.width / std::max(border.x + border.z, 1.0f),
                         area.height / std::max(border.y + border.w, 1.0f));
    auto scale = std::min(room, 1.0f);  // if there isn't enough room for the borders, they become smaller
    auto cut = [scale](float length, float pixels, float first, float last) {
        return Cuts{{0, first * scale, length - last * scale, length},
                    {0, first / pixels, 1 - last / pixels, 1}};
    };
    auto across = cut(area.width, static_cast<float>(shown->Width()), border.x, border.z);
    auto up = cut(area.height, static_cast<float>(shown->Height()), border.y, border.w);
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            Rect place{area.x + across.place[column], area.y + up.place[row],
                       across.place[column + 1] - across.place[column], up.place[row + 1] - up.place[row]};
            Rect share{across.share[column], 1 - up.share[row + 1],
                       across.share[column + 1] - across.share[column], up.share[row + 1] - up.share[row]};
            if (place.width > 0 && place.height > 0) brush.Draw(place, OwnColor(), shown, share);
        }
    }
}

void Image::PaintFilled(Brush& brush, const Rect& area) {
    if (fillAmount <= 0) return;
    if (fillWay == FillWay::Radial) return PaintRadial(brush, area);
    auto place = area;
    Rect share{0, 0, 1, 1};
    if (fillWay == FillWay::Horizontal) {
        place.width *= fillAmount;
        share.width = fillAmount;
        if ((fillOrigin == Side::Right) != Place().IsMirrored()) {
            place.x = area.Right() - place.width;
            share.x = 1 - fillAmount;
        }
    } else {
        place.height *= fillAmount;
        share.height = fillAmount;
        if (fillOrigin == Side::Top) {
            place.y = area.Top() - place.height;
        } else {
            share.y = 1 - fillAmount;
        }
    }
    brush.Draw(place, OwnColor(), Painted(), share);
}

/// Draws a fan of triangles around the centre. Angles are in eighths of a turn, clockwise from the top, so
/// that the corners of the image are at 1, 3, 5 and 7.
void Image::PaintRadial(Brush& brush, const Rect& area) const {
    constexpr float FullTurn = 8;
    auto onEdge = [](float eighths) {  // the point on the edge, as shares of the area
        auto angle = eighths * Pi / 4;
        Vector2 way{std::sin(angle), std::cos(angle)};
        auto reach = 0.5f / std::max(std::abs(way.x), std::abs(way.y));
        return Vector2{0.5f + way.x * reach, 0.5f + way.y * reach};
    };
    auto draw = [&](Vector2 from, Vector2 to) {
        Brush::Corners shares{{{0.5f, 0.5f}, from, to, to}}, places, inPicture;
        for (size_t i = 0; i < shares.size(); ++i) {
            places[i] = {area.x + shares[i].x * area.width, area.y + shares[i].y * area.height};
            inPicture[i] = {shares[i].x, 1 - shares[i].y};
        }
        brush.Draw(places, inPicture, OwnColor(), Painted());
    };

    float start = 0;
    switch (fillOrigin) {
        case Side::Top:
            start = 0;
            break;
        case Side::Right:
            start = 2;
            break;
        case Side::Bottom:
            start = 4;
            break;
        case Side::Left:
            start = 6;
            break;
    }
    auto swept = fillAmount * FullTurn;
    auto way = isClockwise ? 1.0f : -1.0f;
    auto last = onEdge(start);
    for (float corner = 1; corner < swept; corner += 2) {
        auto next = onEdge(start + way * corner);
        draw(last, next);
        last = next;
    }
    draw(last, onEdge(start + way * swept));
}

void RegisterImage(TypeRegistry& types) {
    types.Add<Image::Kind>("Platform.Image.Kind");
    types.Add<Image::Fit>("Platform.Image.Fit");
    types.Add<Image::FillWay>("Platform.Image.FillWay");
    types.Add<Image::Side>("Platform.Image.Side");
    AddComponent<Image, Graphic>(types, "Platform.Image");
}

}  // namespace platform
