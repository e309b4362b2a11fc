#include "platform/canvas/TextLayout.h"

#include <algorithm>

#include "platform/core/Text.h"

namespace platform {
namespace {

/// Tolerance for rounding errors, so that a text fits into exactly its preferred width.
constexpr float Rounding = 0.01f;

bool IsBlank(char32_t character) { return character == ' ' || character == '\t'; }

/// Distributes the letters over lines. Each line starts at x = 0.
class LineBreaker {
public:
    LineBreaker(TextLayout& layout, const TextLayout::Settings& settings, float room)
        : letters(layout.letters), lines(layout.lines), settings(settings), room(room) {}

    void Run() {
        lines.emplace_back();
        for (uint32_t i = 0; i < letters.size(); ++i) {
            auto& letter = letters[i];
            if (settings.wraps && pen + letter.advance > room + Rounding && !IsBlank(letter.character))
                Wrap(i);
            letter.x = pen;
            pen += letter.advance;
            if (letter.character == '\n') {
                EndLine(i + 1, pen);
            } else if (IsBlank(letter.character)) {
                if (wordStart < i) widthBeforeBlank = letter.x;
                wordStart = i + 1;
            }
        }
        lines.back().end = static_cast<uint32_t>(letters.size());
        lines.back().width = pen;
    }

private:
    /// Moves a letter that doesn't fit to a new line, together with the start of its word.
    void Wrap(uint32_t letter) {
        if (wordStart > lines.back().first) {
            auto first = wordStart;
            auto moved = first < letter ? letters[first].x : pen;
            EndLine(first, widthBeforeBlank);
            for (auto i = first; i < letter; ++i) letters[i].x -= moved;
            pen = first < letter ? letters[letter - 1].x + letters[letter - 1].advance : 0;
        }
        if (settings.breaksWords && letter > lines.back().first &&
            pen + letters[letter].advance > room + Rounding) {
            EndLine(letter, pen);
        }
    }

    void EndLine(uint32_t next, float width) {
        lines.back().end = next;
        lines.back().width = width;
        lines.push_back({next, next});
        pen = widthBeforeBlank = 0;
        wordStart = next;
    }

    std::vector<TextLayout::Letter>& letters;
    std::vector<TextLayout::Line>& lines;
    const TextLayout::Settings& settings;
    float room;
    float pen = 0;
    uint32_t wordStart = 0;      ///< index of the letter after the last blank
    float widthBeforeBlank = 0;  ///< width of the line if it is broken at the last blanks
};

/// Returns where a text or a line of this length starts in a room that begins at `from`. `share` is 0 to
/// align it with the start of the room, 1 with the middle, 2 with the end.
float Start(float from, float room, float length, int share) {
    return from + (room - length) * static_cast<float>(share) / 2;
}

}  // namespace

TextLayout TextLayout::Of(std::string_view text, Font& font, const Settings& settings, const Rect& area) {
    TextLayout layout;
    layout.letters.reserve(text.size());
    for (size_t position = 0; position < text.size();) {
        auto offset = static_cast<uint32_t>(position);
        auto character = NextCodePoint(text, position);
        layout.letters.push_back(
            {character, offset, 0, font.Advance(character, settings.size, settings.style)});
    }
    LineBreaker(layout, settings, area.width).Run();

    layout.ascent = font.Ascent(settings.size);
    layout.lineHeight = font.LineHeight(settings.size);
    auto step = layout.lineHeight * settings.lineSpacing;
    auto& lines = layout.lines;
    if (settings.cutsOff && step > 0) {
        auto fitting = static_cast<int>((area.height - layout.lineHeight + Rounding) / step) + 1;
        lines.resize(std::clamp<size_t>(static_cast<size_t>(std::max(fitting, 1)), 1, lines.size()));
    }
    layout.height = layout.lineHeight + step * static_cast<float>(lines.size() - 1);

    auto top =
        Start(area.y, area.height, layout.height, 2 - static_cast<int>(settings.level)) + layout.height;
    for (size_t i = 0; i < lines.size(); ++i) {
        auto& line = lines[i];
        layout.width = std::max(layout.width, line.width);
        line.x = Start(area.x, area.width, line.width, static_cast<int>(settings.align));
        line.baseline = top - layout.ascent - step * static_cast<float>(i);
        for (auto letter = line.first; letter < line.end; ++letter) layout.letters[letter].x += line.x;
    }
    return layout;
}

}  // namespace platform
