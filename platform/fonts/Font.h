#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "platform/core/Math.h"
#include "platform/pictures/Picture.h"

namespace platform {

enum class FontStyle { Normal, Bold, Italic, BoldAndItalic };

/// A character ready to be drawn: where its box lies around the pen on the baseline, y up, and where its pixels
/// are in the font's atlas, as shares of its size.
struct Glyph {
    float advance = 0;
    Rect box;
    Rect inAtlas;  ///< y from the top row down
};

/// Letters of one face. Texts arrive already shaped and in visual order, so each character stands for itself.
/// Sizes are in pixels.
class Font {
public:
    virtual ~Font() = default;
    virtual bool HasCharacter(char32_t character) const = 0;
    virtual float Ascent(int size) const = 0;      ///< from the baseline up to the highest letters
    virtual float LineHeight(int size) const = 0;  ///< from baseline to baseline
    virtual const Glyph& GlyphOf(char32_t character, int size, FontStyle style = FontStyle::Normal) = 0;
    virtual std::shared_ptr<Picture> Atlas() = 0;  ///< white letters on nothing; grows as they are asked for

    float Advance(char32_t character, int size, FontStyle style = FontStyle::Normal) {
        return GlyphOf(character, size, style).advance;
    }
    float WidthOf(std::string_view text, int size, FontStyle style = FontStyle::Normal);

    static std::shared_ptr<Font> Read(std::vector<std::byte> file);  ///< none when it is no font
    /// Every letter half as wide as the size, a line 1.2 times the size high: for exact tests.
    static std::shared_ptr<Font> MakeTestFont();
    /// What a text without a font uses.
    static std::shared_ptr<Font> Default();
    static void SetDefault(std::shared_ptr<Font> font);
};

}  // namespace platform
