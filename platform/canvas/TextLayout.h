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

/// The lines of a text and the place of each letter. The text must be in visual order: letters are placed
/// from left to right.
struct TextLayout {
    struct Letter {
        char32_t character = 0;
        uint32_t offset = 0;  ///< position in the text, in bytes
        float x = 0;          ///< left end, in the coordinates of the area
        float advance = 0;    ///< distance to the next letter
    };
    struct Line {
        uint32_t first = 0;      ///< index of the first letter
        uint32_t end = 0;        ///< index after the last letter; a line feed counts as a letter
        float x = 0, width = 0;  ///< without the blanks at which the line was broken
        float baseline = 0;
    };
    struct Settings {
        int size = 14;
        FontStyle style = FontStyle::Normal;
        float lineSpacing = 1;    ///< as a factor of the font's line height
        bool wraps = true;        ///< breaks lines at blanks
        bool breaksWords = true;  ///< also breaks words that are wider than the area
        bool cutsOff = false;     ///< leaves out lines that don't fit into the height, except for the first
        TextAlign align = TextAlign::Left;
        TextLevel level = TextLevel::Top;
    };

    std::vector<Letter> letters;
    std::vector<Line> lines;  ///< never empty: even an empty text has one line
    float width = 0, height = 0;
    float ascent = 0, lineHeight = 0;

    /// Lays the text out within the area. A text that is too large reaches beyond the area.
    static TextLayout Of(std::string_view text, Font& font, const Settings& settings, const Rect& area);
};

}  // namespace platform
