#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Math.h"
#include "platform/pictures/Picture.h"

namespace platform {

template <class T>
class TypeBuilder;

enum class FontStyle { Normal, Bold, Italic, BoldAndItalic };
void DescribeType(TypeBuilder<FontStyle>& type);

/// The drawn form of a character. Its pixels are white on a transparent background, in a picture that it
/// shares with other characters.
struct Glyph {
    float advance = 0;               ///< pixels from the start of this character to that of the next
    Rect box;                        ///< where to draw it: pixels from its start on the baseline, y up
    std::shared_ptr<Picture> atlas;  ///< the shared picture; null for a blank
    /// The part of `atlas` that shows the character: 0 to 1 across the picture's width and height, y from the
    /// top down.
    Rect inAtlas;
};

/// Draws characters and tells their sizes, in pixels. There are no ligatures, and the form of a letter
/// doesn't depend on its neighbours. So Arabic texts must consist of presentation forms: separate characters
/// for the initial, medial, final and isolated form of each letter.
///
/// To get sharp text, ask for glyphs in the size that the text has on the screen, and start each letter on a
/// whole pixel.
class Font {
public:
    /// Reads a font file, for example TTF. Returns null if it is damaged or no font. Configuration refers to
    /// the font by `name`.
    static std::shared_ptr<Font> Read(std::vector<std::byte> file, std::string name = "");
    /// A font for tests, with sizes that are easy to calculate: each letter is a filled box, as high as the
    /// font size and half as wide, and a line is 1.2 times as high as the font size. It has all characters
    /// except for private use, U+E000 to U+F8FF.
    static std::shared_ptr<Font> MakeTestFont();
    /// Combines at least one font: each letter comes from the first font that has it. Line heights are those
    /// of the first font.
    static std::shared_ptr<Font> Join(std::vector<std::shared_ptr<Font>> fonts);
    /// The font of texts for which no font is set. It is the test font until SetDefault() is called.
    static std::shared_ptr<Font> Default();
    static void SetDefault(std::shared_ptr<Font> font);

    virtual ~Font() = default;
    const std::string& Name() const { return name; }
    virtual bool HasCharacter(char32_t character) const = 0;
    virtual float Ascent(int size) const = 0;      ///< from the baseline up to the highest letters
    virtual float LineHeight(int size) const = 0;  ///< from baseline to baseline
    /// Draws the letter on first use and keeps it. The reference is valid as long as the font exists.
    virtual const Glyph& GlyphOf(char32_t character, int size, FontStyle style = FontStyle::Normal) = 0;

    /// The letter, enlarged by `width` pixels on each side. Draw it below the letter to get an outline. The
    /// reference is valid until the next call.
    virtual const Glyph& RimOf(char32_t character, int size, FontStyle style, int width) = 0;

    float Advance(char32_t character, int size, FontStyle style = FontStyle::Normal) {
        return GlyphOf(character, size, style).advance;
    }
    float WidthOf(std::string_view text, int size, FontStyle style = FontStyle::Normal);

protected:
    explicit Font(std::string name) : name(std::move(name)) {}
    /// True for control characters and for marks like those for the text direction. They take no room.
    static bool IsInvisible(char32_t character);
    static bool IsBlank(char32_t character);

private:
    std::string name;
};

}  // namespace platform
