/*
 * Splits a text into measured words and arranges them in lines. The constructor fills `source`,
 * which keeps only the text's own line breaks; Wrap() copies its words into a work paragraph and
 * adds breaks where lines get too long. Fit(), Abridge() and WrapRightToLeftAtWidth() each choose
 * the paragraph that `shown` points to, and Size() and VisualText() then read it, so call them
 * afterwards. Lengths are in font pixels until SizeOf() converts them to label units.
 */
#include "sdk/localization/LabelFitter.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "platform/core/Text.h"
#include "sdk/json/TextUtility.h"
#include "sdk/localization/BidiEngine.h"
#include "sdk/localization/RichText.h"

namespace Veltrane::Localization {
namespace {

using Bidi::BidiEngine;

constexpr char32_t KeptWordEnds[] = {U'\uFF0C', U'\u3002', U'\u3001'};  // end a word and stay in the text
constexpr char32_t RemovedWordEnds[] = {U' ', U'\n', U'\r', U'\f'};     // end a word and are removed
constexpr float Step = 6;  ///< font pixels by which Fit() shortens the lines with each try
constexpr std::string_view RightToLeftMark = "\u200F", LeftToRightMark = "\u200E";

}  // namespace

LabelFitter::LabelFitter(std::string_view text, Font& font, const LabelLook& look, float lineHeight)
    : font(font),
      look(look),
      lineHeight(lineHeight),
      space(font.Advance(U' ', look.fontSize, look.fontStyle)),
      hasRightToLeft(Utility::TextUtility::IsAnyCharacterRightToLeft(text)),
      startsRightToLeft(hasRightToLeft && RunsRightToLeft(text)) {
    for (size_t begin = 0;;) {
        auto end = std::min(text.find_first_of("\r\n", begin), text.size());
        auto line = text.substr(begin, end - begin);
        // An entry without text stands for a line break. The first line has none, which is why
        // Wrap() takes its direction from startsRightToLeft.
        if (begin > 0) source.words.push_back({.isRightToLeft = startsRightToLeft || RunsRightToLeft(line)});
        ReadLine(line);
        if (end == text.size()) break;
        begin = end + (text.substr(end).starts_with("\r\n") ? 2 : 1);
    }
    // Measures the lines. With an infinite width, nothing is wrapped.
    Wrap(std::numeric_limits<float>::infinity(), work[0]);
    // Wrap() can't write into the paragraph it reads, so the measured copy changes places with the
    // source. The old one may stay in work[0], since Wrap() clears its target first.
    std::swap(source, work[0]);
}

void LabelFitter::ReadLine(std::string_view line) {
    size_t begin = 0;
    for (size_t at = 0; at < line.size();) {
        auto before = at;
        auto letter = NextCodePoint(line, at);
        if (std::ranges::count(KeptWordEnds, letter) > 0) {
            // The punctuation mark stays with its word, and no blank follows: "A，B C" becomes
            // "A，", "B" and "C", with a blank only after "B".
            AddWord(line.substr(begin, at - begin), false);
        } else if (std::ranges::count(RemovedWordEnds, letter) > 0) {
            AddWord(line.substr(begin, before - begin), true);
        } else {
            continue;
        }
        begin = at;
    }
    AddWord(line.substr(begin), true);
}

void LabelFitter::AddWord(std::string_view word, bool appendSpace) {
    // Drops the empty pieces between repeated blanks, which then shrink to one. They must not be
    // stored, because an empty text means a line break.
    if (Utility::TextUtility::RemoveWhitespaces(word).empty()) return;
    source.words.push_back({word, Measure(word), appendSpace});
    longestWordLength = std::max(longestWordLength, source.words.back().advance);
}

bool LabelFitter::RunsRightToLeft(std::string_view text) const {
    return BidiEngine::IsRightToLeft(look.supportRichText ? RichText::WithoutTags(text) : std::string(text));
}

/// Measures the word in drawing order, because joined Arabic letters have other widths.
float LabelFitter::Measure(std::string_view word) const {
    // Declared outside the condition, because `word` may refer to it until the function returns.
    std::string bare;
    if (look.supportRichText) word = bare = RichText::WithoutTags(word);
    if (!Utility::TextUtility::IsAnyCharacterRightToLeft(word))
        return font.WidthOf(word, look.fontSize, look.fontStyle);
    return font.WidthOf(BidiEngine::LogicalToVisual(word), look.fontSize, look.fontStyle);
}

void LabelFitter::Wrap(float target, Paragraph& wrapped) const {
    wrapped.words.clear();
    wrapped.lines = 1;
    wrapped.longestLineLength = 0;
    float length = 0, pendingSpace = 0;
    auto isRightToLeft = startsRightToLeft;
    auto beginLine = [&] {
        wrapped.words.push_back({.isRightToLeft = isRightToLeft});
        ++wrapped.lines;
        length = pendingSpace = 0;
    };
    for (auto& word : source.words) {
        if (word.text.empty()) {
            isRightToLeft = word.isRightToLeft;
            beginLine();
            continue;
        }
        // A word longer than the target still gets a line of its own, without an empty line before
        // it. With target 100, blanks of 5 and words of 40, 40 and 30, the first line is 85 long,
        // and the third word would make it 120, so it moves down.
        if (length > 0 && length + pendingSpace + word.advance > target) beginLine();
        length += pendingSpace + word.advance;
        pendingSpace = word.appendSpace ? space : 0;
        wrapped.words.push_back(word);
        wrapped.longestLineLength = std::max(wrapped.longestLineLength, length);
    }
}

void LabelFitter::WrapRightToLeftAtWidth() {
    if (!hasRightToLeft) return;
    Wrap(look.maximumWidth / look.fontPixelScale, work[0]);
    shown = &work[0];
}

void LabelFitter::Abridge(int mostLines) {
    constexpr std::string_view Dots = "...";
    auto room = look.maximumWidth / look.fontPixelScale;
    auto& words = work[0].words;
    auto& lines = work[0].lines;
    Wrap(room, work[0]);
    shown = &work[0];
    if (mostLines == 0 || lines <= mostLines) return;

    auto isBreak = [](const Word& word) { return word.text.empty(); };
    // Removes words from the end, up to and including the break that begins the first surplus
    // line.
    for (; lines > mostLines; words.pop_back()) lines -= isBreak(words.back());
    auto dots = Measure(Dots);
    auto lastLine = [&] {
        auto length = dots;
        for (auto word = words.rbegin(); word != words.rend() && !isBreak(*word); ++word)
            length += word->advance + (word->appendSpace ? space : 0);
        // The dots directly follow the last word, so its blank doesn't count. With room 100, dots
        // 10, blanks 5 and words of 50 and 40, the line needs 105; without the second word it
        // needs 60.
        return length - (words.back().appendSpace ? space : 0);
    };
    while (!words.empty() && !isBreak(words.back()) && lastLine() > room) words.pop_back();
    if (!words.empty()) words.back().appendSpace = false;
    words.push_back({Dots, dots});
}

Vector2 LabelFitter::SizeOf(const Paragraph& paragraph) const {
    auto lineStep = lineHeight / ReferenceFontSize * float(look.fontSize) * look.lineSpacing;
    return Vector2{paragraph.longestLineLength, lineStep * float(paragraph.lines)} * look.fontPixelScale;
}

float LabelFitter::ScaleOf(const Paragraph& paragraph) const {
    // A box without room gives scale 0. A text 400 wide and 40 high in a box of 200 by 50 gets the
    // smaller of 0.5 and 1.25.
    auto share = [](float room, float size) { return room > 0 ? room / size : 0; };
    auto size = SizeOf(paragraph);
    return std::min({share(look.maximumWidth, size.x), share(look.maximumHeight, size.y), 1.0f});
}

/// The line length with which Fit() begins; it then tries shorter and shorter lines. Usually this is the
/// length of the longest line. But a page of text with few line breaks would then need thousands of tries, so
/// Fit() begins with about twice the estimated best length.
float LabelFitter::FirstTarget(int maxWrapLines) const {
    auto room = Vector2{look.maximumWidth, look.maximumHeight} * (1 / look.fontPixelScale);
    auto lineStep = SizeOf(source).y / look.fontPixelScale / float(source.lines);
    float length = 0;
    for (auto& word : source.words) length += word.advance + space;
    // Lines of length w need a height of lineStep * length / w. This w gives the text the
    // proportions of the box: for a room of 400 by 100, a line step of 20 and a length of 8000 it
    // is 800, which makes 10 lines and a height of 200.
    auto best = std::sqrt(room.x * lineStep * length / room.y);
    auto isMostlyOneText = maxWrapLines == 0 && room.y > 0 && float(source.lines) * best < length;
    return isMostlyOneText ? std::min(source.longestLineLength, 2 * (best + longestWordLength))
                           : source.longestLineLength;
}

float LabelFitter::Fit(bool mayWrap, int maxWrapLines) {
    shown = &source;
    auto best = ScaleOf(source);
    if (best >= 1 || !mayWrap) return best;
    auto current = &work[0], other = &work[1];
    // The scale can drop when a line is added and rise again as the lines get shorter. The search
    // therefore goes on for about the length of the longest word: 60 pixels allow 11 failures.
    auto mostFailures = int(longestWordLength / Step) + 1;
    auto target = FirstTarget(maxWrapLines) - Step;
    for (int failures = 0; target > longestWordLength + Step;) {
        Wrap(target, *current);
        // Shorter lines can't reduce the number of lines, so further tries are useless. The text's
        // own line breaks count too.
        if (maxWrapLines > 0 && current->lines > maxWrapLines) break;
        // Continues from the length really reached, which skips targets that would break the lines
        // in the same places: if target 200 gives a longest line of 170, the next target is 164.
        target = std::min(current->longestLineLength, target) - Step;
        auto scale = ScaleOf(*current);
        if (scale < best && ++failures > mostFailures) break;
        if (scale <= best) continue;
        best = scale;
        shown = current;
        if (best >= 1) break;
        failures = 0;
        // `shown` now points to the best paragraph so far, so the next try must write into the
        // other one.
        std::swap(current, other);
    }
    return best;
}

std::string LabelFitter::VisualText() const {
    std::string text;
    auto hasSpace = false;
    for (auto& word : shown->words) {
        if (word.text.empty()) {
            text += '\n';
            // All parts of a wrapped line must keep its direction. Without this invisible mark, the first
            // letter of each part would decide.
            if (hasRightToLeft) text += word.isRightToLeft ? RightToLeftMark : LeftToRightMark;
            hasSpace = false;
            continue;
        }
        // A blank is written only once another word follows on the same line, so lines don't end
        // with one.
        if (hasSpace) text += ' ';
        text += word.text;
        hasSpace = word.appendSpace;
    }
    if (!hasRightToLeft) return text;
    return look.supportRichText ? RichText::LogicalToVisual(text) : BidiEngine::LogicalToVisual(text);
}

}  // namespace Veltrane::Localization
