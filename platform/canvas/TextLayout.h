#pragma once

#include <string_view>
#include <vector>

#include "platform/fonts/Font.h"

namespace platform {

template <class T>
class TypeBuilder;

enum class TextAlign { Left, Center, Right };
enum class TextLevel { Top, Middle, Bottom };
void DescribeType(TypeBuilder<TextAlign>& type);
void DescribeType(TypeBuilder<TextLevel>& type);

/// The lines of a text and the place of each letter. Letters are placed from left to right, so Arabic or
/// Hebrew text must already be in visual order, with its leftmost letter first.
struct TextLayout {
    struct Letter {
        char32_t character = 0;
        uint32_t offset = 0;  ///< position in the text, in bytes
        float x = 0;          ///< left end of the letter, in the same coordinates as the `area` of Of()
        float advance = 0;    ///< distance to the next letter
    };
    struct Line {
        uint32_t first = 0;      ///< index of the first letter
        uint32_t end = 0;        ///< index after the last letter; a line feed counts as a letter
        float x = 0, width = 0;  ///< left end and width, without the blanks at which the line was wrapped
        float baseline = 0;
    };
    struct Settings {
        int size = 14;
        FontStyle style = FontStyle::Normal;
        float lineSpacing = 1;    ///< distance from line to line, as a multiple of the font's line height
        bool wraps = true;        ///< breaks lines at blanks if they are wider than the area
        bool breaksWords = true;  ///< if `wraps` is set, also breaks words that are wider than the area
        bool cutsOff = false;     ///< leaves out lines that don't fit into the height; the first always stays
        TextAlign align = TextAlign::Left;
        TextLevel level = TextLevel::Top;
    };

    std::vector<Letter> letters;
    std::vector<Line> lines;  ///< never empty: even an empty text has one line
    float width = 0, height = 0;
    float ascent = 0, lineHeight = 0;

    /// Lays the text out within the area. Text that is still too large after wrapping and cutting off lines
    /// reaches beyond the area.
    static TextLayout Of(std::string_view text, Font& font, const Settings& settings, const Rect& area);
};

}  // namespace platform
