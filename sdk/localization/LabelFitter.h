#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Math.h"
#include "platform/fonts/Font.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Localization {

/// The size of a label's box, and how the label draws its text.
struct LabelLook {
    float maximumWidth = 0, maximumHeight = 0;  ///< size of the box, in the label's units
    int fontSize = 0;                           ///< font size before the text is shrunk
    FontStyle fontStyle = FontStyle::Normal;
    float lineSpacing = 1;         ///< as a factor of the font's line height
    float fontPixelScale = 1;      ///< label units per font pixel
    bool resize = true;            ///< shrinks the text until it fits into the box
    bool wrapsAtWidth = false;     ///< breaks lines that are too long; only used if `resize` is off
    bool supportRichText = false;  ///< tags such as <b> change the look and aren't shown
};

/// Breaks a text into lines, so that it can be drawn as large as possible in a label's box. The text is given
/// in reading order. VisualText() converts the finished lines to drawing order.
class LabelFitter {
public:
    /// The text, the font and the look must outlive this object. `lineHeight` is the font's line height at
    /// ReferenceFontSize.
    LabelFitter(std::string_view text, Font& font, const LabelLook& look, float lineHeight);
    static constexpr int ReferenceFontSize = 16;  ///< font size for which line heights are given

    /// Returns the scale at which the text fits into the box, at most 1. If `mayWrap` is set, tries to find a
    /// larger scale with more lines, up to `maxWrapLines`. 0 allows any number of lines.
    float Fit(bool mayWrap, int maxWrapLines);
    /// Wraps the text at full size and cuts it off after `mostLines`. The last line then ends with "...". 0
    /// allows any number of lines.
    void Abridge(int mostLines);
    /// Wraps the text at full size if it has right-to-left letters: such lines must be broken before they are
    /// converted to drawing order. Other texts stay unchanged, because the label wraps them itself.
    void WrapRightToLeftAtWidth();

    Vector2 Size() const { return SizeOf(*shown); }  ///< size of the text before it is shrunk
    std::string VisualText() const;                  ///< the lines in drawing order

private:
    struct Word {
        std::string_view text = {};  ///< empty for a line break
        float advance = 0;
        bool appendSpace = false;  ///< whether a blank follows
        /// Only for a line break: whether the next line runs from right to left. If a line is wrapped, all
        /// its parts have the same direction.
        bool isRightToLeft = false;
    };
    struct Paragraph {
        std::vector<Word> words;
        int lines = 0;
        float longestLineLength = 0;
    };

    void ReadLine(std::string_view line);
    void AddWord(std::string_view word, bool appendSpace);
    bool RunsRightToLeft(std::string_view line) const;
    float Measure(std::string_view word) const;
    void Wrap(float target, Paragraph& wrapped) const;
    float FirstTarget(int maxWrapLines) const;
    Vector2 SizeOf(const Paragraph& paragraph) const;
    float ScaleOf(const Paragraph& paragraph) const;

    Font& font;
    const LabelLook& look;
    float lineHeight, space;
    bool hasRightToLeft;     ///< the text has right-to-left letters
    bool startsRightToLeft;  ///< true if the first line runs from right to left; then all lines do
    float longestWordLength = 0;
    Paragraph source, work[2];
    const Paragraph* shown = &source;
};

}  // namespace Veltrane::Localization
