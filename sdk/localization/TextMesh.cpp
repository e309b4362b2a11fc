#include "sdk/localization/TextMesh.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/render/MeshView.h"
#include "platform/scene/SceneObject.h"
#include "sdk/localization/RichText.h"

namespace Veltrane::Localization {
namespace {

/// Converts the pixels of letters to a mesh of rectangles: one for each run of covered pixels in a row. Equal
/// runs in successive rows are merged into one rectangle.
class LetterSurfaces {
public:
    LetterSurfaces(Mesh& mesh, float unit) : mesh(mesh), unit(unit) {}

    void Add(const Glyph& glyph, Vector2 pen, const Color& color) {
        if (!glyph.atlas) return;
        material = MaterialOf(color);
        auto& atlas = *glyph.atlas;
        auto left = int(std::lround(glyph.inAtlas.x * float(atlas.Width())));
        auto top = int(std::lround(glyph.inAtlas.y * float(atlas.Height())));
        auto width = int(std::lround(glyph.inAtlas.width * float(atlas.Width())));
        auto height = int(std::lround(glyph.inAtlas.height * float(atlas.Height())));
        corner = {pen.x + glyph.box.x, pen.y + glyph.box.y + glyph.box.height};
        // The size of an atlas pixel in font pixels. It isn't always 1, because the pictures of large letters
        // are stretched.
        pixel = {glyph.box.width / float(width), glyph.box.height / float(height)};
        std::vector<Piece> open;
        for (int row = 0; row <= height; ++row) {
            auto stretches = row < height ? CoveredIn(atlas, left, top + row, width) : std::vector<Piece>();
            for (auto& piece : open) {
                auto below = std::ranges::find_if(
                    stretches, [&](auto& each) { return each.from == piece.from && each.to == piece.to; });
                if (below != stretches.end()) {
                    below->firstRow = piece.firstRow;
                } else {
                    AddPiece(piece, row);
                }
            }
            for (auto& stretch : stretches) stretch.firstRow = std::min(stretch.firstRow, row);
            open = std::move(stretches);
        }
    }

private:
    uint16_t MaterialOf(const Color& color) {
        auto known = std::ranges::find(mesh.materials, color, [](auto& each) { return each->color; });
        if (known == mesh.materials.end()) {
            mesh.materials.push_back(
                std::make_shared<Material>(Material{.name = "text", .color = color, .glow = 1}));
            known = std::prev(mesh.materials.end());
        }
        return uint16_t(known - mesh.materials.begin());
    }

    /// A rectangle of covered pixels, from column `from` to column `to`. It begins in firstRow and continues
    /// as long as the next row has the same run of covered pixels.
    struct Piece {
        float from, to;
        int firstRow = INT32_MAX;
    };

    /// Finds the runs of covered pixels in a row. A partly covered pixel at the end of a run makes it longer
    /// by the covered part only.
    static std::vector<Piece> CoveredIn(const Picture& atlas, int left, int row, int width) {
        constexpr int Half = 128;
        auto covered = [&](int at) {
            return int(atlas.Pixels()[(size_t(row) * size_t(atlas.Width()) + size_t(left + at)) * 4 + 3]);
        };
        std::vector<Piece> stretches;
        for (int at = 0; at < width; ++at) {
            if (covered(at) < Half) continue;
            auto from = at;
            while (at + 1 < width && covered(at + 1) >= Half) ++at;
            auto share = [&](int pixel) { return float(covered(pixel)) / 255; };
            stretches.push_back({float(from) + 1 - share(from), float(at) + share(at)});
        }
        return stretches;
    }

    void AddPiece(const Piece& piece, int endRow) {
        auto first = uint32_t(mesh.vertices.size());
        auto add = [&](float x, int row) {
            Vector3 position{(corner.x + x * pixel.x) * unit, (corner.y - float(row) * pixel.y) * unit, 0};
            mesh.vertices.push_back({position, {0, 0, -1}, 1, material});
        };
        add(piece.from, endRow), add(piece.from, piece.firstRow);
        add(piece.to, piece.firstRow), add(piece.to, endRow);
        for (auto index : {0u, 1u, 2u, 0u, 2u, 3u}) mesh.indices.push_back(first + index);
    }

    Mesh& mesh;
    float unit;
    // The current letter
    Vector2 corner;  ///< upper left corner
    Vector2 pixel;   ///< size of an atlas pixel, in font pixels
    uint16_t material = 0;
};

}  // namespace

void TextMesh::Describe(TypeBuilder<TextMesh>& type) {
    type.Field<&TextMesh::text>()
        .Field<&TextMesh::font>()
        .Field<&TextMesh::fontSize>()
        .Field<&TextMesh::fontStyle>()
        .Field<&TextMesh::characterSize>()
        .Field<&TextMesh::lineSpacing>()
        .Field<&TextMesh::align>()
        .Field<&TextMesh::level>()
        .Field<&TextMesh::color>()
        .Field<&TextMesh::supportRichText>();
}

void TextMesh::Update() {
    auto shownFont = ShownFont();
    TextLayout::Settings settings{.size = ShownFontSize(),
                                  .style = fontStyle,
                                  .lineSpacing = lineSpacing,
                                  .wraps = false,
                                  .align = align,
                                  .level = level};
    auto mesh = std::make_shared<Mesh>();
    LetterSurfaces surfaces(*mesh, MetresPerPixel * characterSize);
    for (auto& [character, pen, look] :
         RichText::Layout(text, supportRichText, *shownFont, settings, {}, color)) {
        surfaces.Add(shownFont->GlyphOf(character, look.size, look.style), pen, look.color);
    }
    auto view = Find<MeshView>();
    if (!view) view = Owner().Add<MeshView>();
    view->mesh = std::move(mesh);
}

}  // namespace Veltrane::Localization
