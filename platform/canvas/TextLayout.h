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

/// Where the letters of a text stand. It arrives shaped and in visual order, so lines run from left to right.
struct TextLayout {
    struct Letter {
        char32_t character = 0;
        uint32_t offset = 0;  ///< in the text, in bytes
        float x = 0;          ///< where the pen stands before it
        float advance = 0;
    };
    struct Line {
        uint32_t first = 0;      ///< letter
        uint32_t end = 0;        ///< behind its last one, which may be the line feed
        float x = 0, width = 0;  ///< without the blanks that it was broken at
        float baseline = 0;
    };
    struct Manner {
        int size = 14;
        FontStyle style = FontStyle::Normal;
        float lineSpacing = 1;    ///< of the font's line height
        bool wraps = true;        ///< at blanks
        bool breaksWords = true;  ///< those that are wider than the area
        bool cutsOff = false;     ///< leaves out lines that find no room, but for the first
        TextAlign align = TextAlign::Left;
        TextLevel level = TextLevel::Top;
    };

    std::vector<Letter> letters;
    std::vector<Line> lines;  ///< at least one
    float width = 0, height = 0;
    float ascent = 0, lineHeight = 0;

    /// Within the area, though larger texts reach beyond it.
    static TextLayout Of(std::string_view text, Font& font, const Manner& manner, const Rect& area);
};

}  // namespace platform
