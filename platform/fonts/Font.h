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

/// A character ready to be drawn: where its box lies around the pen on the baseline, y up, and where its
/// pixels are in a picture that it shares with other letters, white on nothing.
struct Glyph {
    float advance = 0;
    Rect box;
    std::shared_ptr<Picture> atlas;  ///< none when there is nothing to see, as for a blank
    Rect inAtlas;                    ///< in shares of its size, y from the top row down
};

/// Letters of one face. Texts arrive already shaped and in visual order, so each character stands for itself.
///
/// Sizes are in pixels, and advances, boxes and line heights are whole ones. A text is crisp when it asks for
/// the size that it has on the screen and starts its pen on a whole pixel there.
class Font {
public:
    /// None when it is no font. The name is what configuration calls it.
    static std::shared_ptr<Font> Read(std::vector<std::byte> file, std::string name = "");
    /// For exact tests: every letter fills a box half the size wide and the size high, a line is 1.2 times
    /// the size. It lacks only the characters for private use, U+E000 to U+F8FF.
    static std::shared_ptr<Font> MakeTestFont();
    /// At least one. Each letter comes from the first that has it, lines are as high as the first one's.
    static std::shared_ptr<Font> Join(std::vector<std::shared_ptr<Font>> fonts);
    /// What a text without a font uses: the test font until another is set.
    static std::shared_ptr<Font> Default();
    static void SetDefault(std::shared_ptr<Font> font);

    virtual ~Font() = default;
    const std::string& Name() const { return name; }
    virtual bool HasCharacter(char32_t character) const = 0;
    virtual float Ascent(int size) const = 0;      ///< from the baseline up to the highest letters
    virtual float LineHeight(int size) const = 0;  ///< from baseline to baseline
    /// Draws the letter when it is new, into an atlas with room: what was given out before stays as it is.
    virtual const Glyph& GlyphOf(char32_t character, int size, FontStyle style = FontStyle::Normal) = 0;

    /// The letter enlarged by so many pixels on each side, to lie below it.
    virtual const Glyph& RimOf(char32_t character, int size, FontStyle style, int width) = 0;

    float Advance(char32_t character, int size, FontStyle style = FontStyle::Normal) {
        return GlyphOf(character, size, style).advance;
    }
    float WidthOf(std::string_view text, int size, FontStyle style = FontStyle::Normal);

protected:
    explicit Font(std::string name) : name(std::move(name)) {}
    /// Controls and marks that only direct the text: they take no room.
    static bool IsInvisible(char32_t character);
    static bool IsBlank(char32_t character);

private:
    std::string name;
};

}  // namespace platform
