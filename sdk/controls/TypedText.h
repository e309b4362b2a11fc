#pragma once

#include <string>
#include <vector>

#include "platform/canvas/TextLayout.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

/// The layout of the text in an InputField: where each character is drawn, blanks at the end of a line
/// included. Positions are indices of UTF-16 units, as in EditedText.
class TypedText {
public:
    struct Settings {
        std::shared_ptr<Font> font;
        int size = 14;
        FontStyle style = FontStyle::Normal;
        TextAlign align = TextAlign::Left;
        Rect area;
        bool wraps = false;
    };
    struct Letter {
        int position = 0;  ///< index of the character in the text
        float x = 0, advance = 0;
        bool isRightToLeft = false;
    };
    struct Line {
        int begin = 0, end = 0;       ///< range of the line in the text, without the line feed
        std::string visual;           ///< the line's text in drawing order, from left to right
        std::vector<Letter> letters;  ///< the line's letters in drawing order
    };

    /// Computes the layout. Without wrapping there is a single line, with the part of the text that fits into
    /// the area. If `visiblePosition` is outside this part, the text scrolls just far enough to show it.
    void Layout(std::u16string_view text, const Settings& settings, int visiblePosition);

    const std::vector<Line>& Lines() const { return lines; }
    size_t LineOf(int position) const;
    float CaretAt(int position) const;             ///< x coordinate of the caret
    int PositionNear(size_t line, float x) const;  ///< the position whose caret is nearest to x

private:
    void ScrollTo(std::u16string_view text, const Settings& settings, int position);
    void AddLine(std::u16string_view text, int begin, int end, const Settings& settings);
    static float CaretAt(const Line& line, int position, float emptyX);

    std::vector<Line> lines;
    int firstShown = 0;  ///< first visible position, if the text isn't wrapped
    float emptyX = 0;    ///< x coordinate of the caret in an empty line
};

}  // namespace Veltrane::UI
