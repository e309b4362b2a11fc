#include "sdk/controls/TypedText.h"

#include <algorithm>
#include <cmath>

#include "platform/core/Text.h"
#include "sdk/localization/BidiEngine.h"

namespace Veltrane::UI {

using Localization::Bidi::BidiEngine;

namespace {

constexpr bool IsSecondHalf(char16_t unit) { return unit >= 0xDC00 && unit < 0xE000; }

/// True if the position is between the halves of a surrogate pair, where no caret may be.
bool Splits(std::u16string_view text, int position) {
    return position > 0 && position < static_cast<int>(text.size()) && IsSecondHalf(text[position]);
}

/// The x coordinate of each UTF-16 unit if the whole text were in one line, and where the last unit ends.
std::vector<float> PlacesOf(std::u16string_view text, const TypedText::Settings& settings) {
    std::vector<float> places{0};
    places.reserve(text.size() + 1);
    auto written = ToUtf8(text);
    for (size_t at = 0; at < written.size();) {
        auto character = NextCodePoint(written, at);
        if (character > 0xFFFF) places.push_back(places.back());
        places.push_back(places.back() + settings.font->Advance(character, settings.size, settings.style));
    }
    return places;
}

/// For each byte of a UTF-8 text, the index of the UTF-16 unit that it belongs to.
std::vector<int> UnitsOfBytes(const std::string& text) {
    std::vector<int> units(text.size());
    int unit = 0;
    for (size_t at = 0; at < text.size();) {
        auto from = at;
        auto isPair = NextCodePoint(text, at) > 0xFFFF;
        std::fill(units.begin() + from, units.begin() + at, unit);
        unit += isPair ? 2 : 1;
    }
    return units;
}

/// Sets isRightToLeft of each letter. Letters have the direction of their script. Other characters, such as
/// punctuation, are right to left if they and a neighbour are drawn in the reverse order of the text.
void FindDirections(TypedText::Line& line) {
    size_t at = 0;
    auto& letters = line.letters;
    for (size_t i = 0; i < letters.size(); ++i) {
        auto from = at;
        NextCodePoint(line.visual, at);
        auto runsBack = (i + 1 < letters.size() && letters[i + 1].position == letters[i].position - 1) ||
                        (i > 0 && letters[i - 1].position == letters[i].position + 1);
        letters[i].isRightToLeft =
            runsBack || BidiEngine::IsRightToLeft(std::string_view(line.visual).substr(from, at - from));
    }
}

}  // namespace

void TypedText::AddLine(std::u16string_view text, int begin, int end, const Settings& settings) {
    Line line{begin, end, {}, {}};
    auto part = ToUtf8(text.substr(begin, end - begin));
    auto units = UnitsOfBytes(part);
    std::vector<uint32_t> origins;
    line.visual = BidiEngine::LogicalToVisual(part, origins);
    float width = 0;
    size_t at = 0;
    for (auto origin : origins) {
        auto advance = settings.font->Advance(NextCodePoint(line.visual, at), settings.size, settings.style);
        line.letters.push_back({begin + units[origin], width, advance, false});
        width += advance;
    }
    auto start = settings.area.x + (settings.area.width - width) * static_cast<float>(settings.align) / 2;
    for (auto& letter : line.letters) letter.x += start;
    FindDirections(line);
    lines.push_back(std::move(line));
}

void TypedText::Layout(std::u16string_view text, const Settings& settings, int visiblePosition) {
    lines.clear();
    emptyX = settings.area.x + settings.area.width * static_cast<float>(settings.align) / 2;
    if (!settings.wraps) return ScrollTo(text, settings, visiblePosition);

    TextLayout::Settings plain{.size = settings.size, .style = settings.style};
    auto written = ToUtf8(text);
    auto units = UnitsOfBytes(written);
    units.push_back(static_cast<int>(text.size()));
    auto laid = TextLayout::Of(written, *settings.font, plain, settings.area);
    auto positionOf = [&](uint32_t letter) {
        return units[letter < laid.letters.size() ? laid.letters[letter].offset : written.size()];
    };
    for (auto& line : laid.lines) {
        auto begin = positionOf(line.first), end = positionOf(line.end);
        if (end > begin && text[end - 1] == '\n') --end;
        AddLine(text, begin, end, settings);
    }
}

void TypedText::ScrollTo(std::u16string_view text, const Settings& settings, int position) {
    auto length = static_cast<int>(text.size());
    auto places = PlacesOf(text, settings);
    auto width = [&](int from, int to) { return places[to] - places[from]; };
    auto next = [&](int at) { return Splits(text, at + 1) ? at + 2 : at + 1; };
    firstShown = std::clamp(firstShown, 0, std::clamp(position, 0, length));
    while (Splits(text, firstShown)) --firstShown;
    while (firstShown < position && width(firstShown, position) > settings.area.width)
        firstShown = next(firstShown);
    // If the text's end is visible and leaves room behind it, show more characters before `firstShown`.
    while (firstShown > 0 && width(firstShown - 1, length) <= settings.area.width) --firstShown;
    while (Splits(text, firstShown)) ++firstShown;
    auto end = std::max(firstShown, position);
    while (end < length && width(firstShown, next(end)) <= settings.area.width) end = next(end);
    AddLine(text, firstShown, end, settings);
}

// Positions of the caret

size_t TypedText::LineOf(int position) const {
    auto after = std::ranges::upper_bound(lines, position, {}, &Line::begin);
    return after == lines.begin() ? 0 : static_cast<size_t>(after - lines.begin()) - 1;
}

/// The caret is drawn before the letter at `position`: at its left edge in left-to-right text, at its right
/// edge in right-to-left text. At the end of the line, the caret is drawn behind the last letter.
float TypedText::CaretAt(const Line& line, int position, float emptyX) {
    const Letter* letter = nullptr;
    for (auto& each : line.letters) {
        if (each.position <= position && (!letter || each.position > letter->position)) letter = &each;
    }
    if (!letter) return emptyX;
    auto isBehind = position >= line.end;
    return letter->isRightToLeft == isBehind ? letter->x : letter->x + letter->advance;
}

float TypedText::CaretAt(int position) const { return CaretAt(lines[LineOf(position)], position, emptyX); }

int TypedText::PositionNear(size_t index, float x) const {
    auto& line = lines[index];
    auto nearest = line.end;
    auto least = std::abs(CaretAt(line, line.end, emptyX) - x);
    // Where a line is wrapped, its end and the start of the next line are the same position. The caret is
    // drawn at the start of the next line, so the end of this line can't be the nearest.
    auto isBroken = index + 1 < lines.size() && lines[index + 1].begin == line.end && !line.letters.empty();
    if (isBroken) least = INFINITY;
    for (auto& letter : line.letters) {
        auto distance = std::abs((letter.isRightToLeft ? letter.x + letter.advance : letter.x) - x);
        if (distance >= least) continue;
        least = distance;
        nearest = letter.position;
    }
    return nearest;
}

}  // namespace Veltrane::UI
