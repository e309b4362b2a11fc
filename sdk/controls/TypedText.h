#pragma once

#include <string>
#include <vector>

#include "platform/canvas/TextLayout.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

/// How a text that is being edited stands on its lines, every blank of it. Positions count UTF-16 units, as
/// the editing does; letters lie where they are drawn, also those that run from right to left.
class TypedText {
public:
    struct Manner {
        std::shared_ptr<Font> font;
        int size = 14;
        FontStyle style = FontStyle::Normal;
        TextAlign align = TextAlign::Left;
        Rect area;
        bool wraps = false;
    };
    struct Letter {
        int position = 0;  ///< in the text
        float x = 0, advance = 0;
        bool isRightToLeft = false;
    };
    struct Line {
        int begin = 0, end = 0;  ///< without its line feed
        std::string visual;      ///< as it is drawn
        std::vector<Letter> letters;
    };

    /// Without wrapping there is one line. It shows the part around a position that finds room, and moves as
    /// little as it can.
    void Lay(std::u16string_view text, const Manner& manner, int visiblePosition);

    const std::vector<Line>& Lines() const { return lines; }
    size_t LineOf(int position) const;
    float CaretAt(int position) const;  ///< its x
    int PositionNear(size_t line, float x) const;

private:
    void ScrollTo(std::u16string_view text, const Manner& manner, int position);
    void AddLine(std::u16string_view text, int begin, int end, const Manner& manner);
    static float CaretAt(const Line& line, int position, float emptyX);

    std::vector<Line> lines;
    int firstShown = 0;  ///< without wrapping
    float emptyX = 0;    ///< of a line without letters
};

}  // namespace Veltrane::UI
