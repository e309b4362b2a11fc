#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Math.h"
#include "platform/fonts/Font.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Localization {

/// Where and how a label shows its text.
struct LabelLook {
    float maximumWidth = 0, maximumHeight = 0;  ///< of its box, in its own units
    int fontSize = 0;                           ///< at full size
    FontStyle fontStyle = FontStyle::Normal;
    float lineSpacing = 1;         ///< of the font's line height
    float fontPixelScale = 1;      ///< its units per pixel of the font
    bool resize = true;            ///< shrinks the text until it finds room
    bool wrapsAtWidth = false;     ///< when it doesn't shrink: breaks lines that are too long
    bool supportRichText = false;  ///< tags direct the look instead of being shown
};

/// Breaks a text into lines, so that it can be drawn as large as possible in a label's box. It works on the
/// text as written; lines are brought into visual order once they are broken.
class LabelFitter {
public:
    /// The text must outlive it. The line height is the font's at the size that Fonts call their own.
    LabelFitter(std::string_view text, Font& font, const LabelLook& look, float lineHeight);
    static constexpr int FontOwnSize = 16;

    /// At which part of its size the text finds room. Further lines are tried when they are allowed; 0 most
    /// lines: any number.
    float Fit(bool mayWrap, int maxWrapLines);
    /// At full size: the last of the lines ends with dots when something is left out.
    void Abridge(int mostLines);
    /// Only where the label cannot do it: what runs from right to left must be broken before it is ordered.
    void WrapRightToLeftAtWidth();

    Vector2 Size() const { return SizeOf(*shown); }  ///< at full size
    std::string VisualText() const;  ///< in lines, for a renderer that draws from left to right

private:
    struct Word {
        std::string_view text = {};  ///< empty: a new line begins
        float advance = 0;
        bool appendSpace = false;    ///< one followed it
        bool isRightToLeft = false;  ///< of a new line: as a whole, also when it was one with the line before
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
    bool hasRightToLeft;     ///< anywhere
    bool startsRightToLeft;  ///< then all of its lines are
    float longestWordLength = 0;
    Paragraph source, work[2];
    const Paragraph* shown = &source;
};

}  // namespace Veltrane::Localization
