/*
 * Turns a scalable font file into glyphs. FreeType loads an outline, which is emboldened, slanted
 * or widened as needed, then rendered to a bitmap and added to an atlas. Requests go through
 * RimOf(), which keeps each result under a packed key; GlyphOf() is the case with a width of 0.
 * The face has one current size and one glyph slot, which each drawing overwrites, so calls for
 * one font must not overlap.
 */
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "platform/fonts/Font.h"
#include "platform/fonts/GlyphAtlas.h"

namespace platform {
namespace {

/// Font size in pixels. Letters of larger sizes are drawn in this size and scaled up.
constexpr int LargestDrawn = 256;
/// Largest width of an outline, in pixels. RimOf() has 6 bits for the width in the key of `glyphs`.
constexpr int WidestRim = 63;
constexpr FT_Pos WidestLetter = 4096;     ///< pixels; larger letters, as in a damaged font, stay invisible
constexpr FT_Fixed ItalicSlant = 0x366A;  ///< 0.2125 in FreeType's fixed-point format, about 12 degrees

bool HasBold(FontStyle style) { return style == FontStyle::Bold || style == FontStyle::BoldAndItalic; }
bool HasItalic(FontStyle style) { return style == FontStyle::Italic || style == FontStyle::BoldAndItalic; }

/// A font file, drawn by FreeType.
class FaceFont final : public Font {
public:
    // The parameter `file` is already moved from, so the body reads the member. If FreeType
    // rejects the data, `face` stays null, which IsUsable() reports.
    FaceFont(std::vector<std::byte> file, std::string name) : Font(std::move(name)), file(std::move(file)) {
        FT_Init_FreeType(&library);
        FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(this->file.data()),
                           FT_Long(this->file.size()), 0, &face);
    }
    // This also frees `face`. It runs before the members are destroyed, so the bytes in `file`
    // still exist.
    ~FaceFont() override { FT_Done_FreeType(library); }
    // InPixels() divides by units_per_EM, so it must not be 0.
    bool IsUsable() const { return face && FT_IS_SCALABLE(face) && face->units_per_EM > 0; }

    bool HasCharacter(char32_t character) const override { return FT_Get_Char_Index(face, character) != 0; }
    float Ascent(int size) const override { return std::round(InPixels(face->ascender, size)); }
    float LineHeight(int size) const override { return std::round(InPixels(face->height, size)); }

    const Glyph& GlyphOf(char32_t character, int size, FontStyle style) override {
        return RimOf(character, size, style, 0);
    }

    const Glyph& RimOf(char32_t character, int size, FontStyle style, int width) override {
        width = std::clamp(width, 0, WidestRim);
        // Bits 0 to 23 hold the character, 24 and 25 the style, 26 to 31 the width and 32 to 63
        // the size. A further style or a wider rim would spill into the next field.
        auto key = uint64_t(character) | uint64_t(style) << 24 | uint64_t(width) << 26 |
                   uint64_t(uint32_t(size)) << 32;
        auto found = glyphs.find(key);
        if (found != glyphs.end()) return found->second;
        // For size 512 and width 10, this asks for size 256 with width 5 and doubles the result.
        // The inner call is never larger than LargestDrawn, so the recursion ends after one step.
        auto glyph = size > LargestDrawn
                         ? Stretch(RimOf(character, LargestDrawn, style, width * LargestDrawn / size), size)
                         : Draw(character, size, style, width);
        // Later insertions don't move the elements of an unordered_map, so references handed out
        // earlier stay valid.
        return glyphs.emplace(key, std::move(glyph)).first->second;
    }

private:
    float InPixels(int units, int size) const {
        return float(units) * float(size) / float(face->units_per_EM);
    }

    // Works on a copy, as the original stays in `glyphs`. The place in the atlas is unchanged;
    // just the drawn size grows.
    static Glyph Stretch(Glyph glyph, int size) {
        auto factor = float(size) / LargestDrawn;
        auto& box = glyph.box;
        glyph.advance = std::round(glyph.advance * factor);
        box = {box.x * factor, box.y * factor, box.width * factor, box.height * factor};
        return glyph;
    }

    Glyph Draw(char32_t character, int size, FontStyle style, int rim) {
        Glyph glyph;
        if (size <= 0 || IsInvisible(character)) return glyph;
        FT_Set_Pixel_Sizes(face, 0, FT_UInt(size));
        // Light hinting adapts only the heights to whole pixels: lines are sharp, and letters keep their
        // shape.
        if (FT_Load_Char(face, IsBlank(character) ? ' ' : character,
                         FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP)) {
            // The empty glyph is kept like others, so a failed load isn't repeated.
            return glyph;
        }
        auto slot = face->glyph;
        if (HasBold(style) && !(face->style_flags & FT_STYLE_FLAG_BOLD)) Embolden(slot, size);
        if (HasItalic(style) && !(face->style_flags & FT_STYLE_FLAG_ITALIC)) Slant(slot);
        // Read after Embolden(), which may raise the advance. FreeType counts in 1/64 pixel.
        glyph.advance = std::round(float(slot->advance.x) / 64);
        AddPixels(glyph, slot, rim);
        return glyph;
    }

    static void Embolden(FT_GlyphSlot slot, int size) {
        // A 24th of the font size, in 1/64 pixel: size 48 gives 128, which is 2 pixels. Only the
        // width grows, so the heights stay on whole pixels.
        auto strength = FT_Pos(size) * 64 / 24;
        FT_Outline_EmboldenXY(&slot->outline, strength, 0);
        if (slot->advance.x > 0) slot->advance.x += strength;
    }
    static void Slant(FT_GlyphSlot slot) {
        // Moves each point right by 0.2125 of its height, about 21 pixels at 100 above the
        // baseline. The baseline stays in place.
        FT_Matrix slant{0x10000, ItalicSlant, 0, 0x10000};
        FT_Outline_Transform(&slot->outline, &slant);
    }

    void AddPixels(Glyph& glyph, FT_GlyphSlot slot, int rim) {
        FT_BBox box;
        FT_Outline_Get_CBox(&slot->outline, &box);
        // Checked before rendering, so that a huge outline doesn't demand a huge bitmap. The glyph
        // keeps its advance.
        if ((box.xMax - box.xMin) / 64 > WidestLetter || (box.yMax - box.yMin) / 64 > WidestLetter) return;
        FT_Glyph shape;
        if (FT_Get_Glyph(slot, &shape)) return;
        if (rim > 0) Widen(shape, rim);
        // On success the bitmap replaces the outline in `shape` and the outline is freed. On
        // failure `shape` is still the outline. Either way one FT_Done_Glyph() frees it.
        if (!FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true)) {
            AddPixels(glyph, *reinterpret_cast<FT_BitmapGlyph>(shape));
        }
        FT_Done_Glyph(shape);
    }

    void Widen(FT_Glyph& shape, int width) const {
        FT_Stroker stroker;
        if (FT_Stroker_New(library, &stroker)) return;
        FT_Stroker_Set(stroker, FT_Fixed(width) * 64, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // `false` picks the outer border, and `true` frees the old shape once it is replaced.
        FT_Glyph_StrokeBorder(&shape, stroker, false, true);
        FT_Stroker_Done(stroker);
    }

    void AddPixels(Glyph& glyph, const FT_BitmapGlyphRec& drawn) {
        auto& bitmap = drawn.bitmap;
        auto width = int(bitmap.width), height = int(bitmap.rows);
        if (width == 0 || height == 0) return;
        auto place = atlas.Add(width, height, bitmap.buffer, bitmap.pitch);
        // `top` is the upper edge above the baseline, but the box starts at its lower edge: top 10
        // and height 14 give y = -4.
        glyph.box = {float(drawn.left), float(drawn.top - height), float(width), float(height)};
        glyph.inAtlas = place.Share(width, height);
        glyph.atlas = std::move(place.picture);
    }

    std::vector<std::byte> file;  ///< FreeType reads from it as long as `face` exists
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    GlyphAtlas atlas;
    std::unordered_map<uint64_t, Glyph> glyphs;  ///< by character, style, rim width and size, see RimOf()
};

}  // namespace

std::shared_ptr<Font> Font::Read(std::vector<std::byte> file, std::string name) {
    auto font = std::make_shared<FaceFont>(std::move(file), std::move(name));
    return font->IsUsable() ? font : nullptr;
}

}  // namespace platform
