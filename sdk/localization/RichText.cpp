/*
 * Parses format tags and uses them to lay out letters with individual looks, to strip the tags, or
 * to keep them while right-to-left text is reordered. All three rest on Split(), which separates
 * the bare text from runs of equally open tags. Runs and letters are matched by byte offsets in
 * the bare text, through RunAt(). Whatever TagAt() doesn't accept as a tag stays in the text as
 * ordinary characters.
 */
#include "sdk/localization/RichText.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <span>

#include "platform/core/Text.h"
#include "sdk/localization/BidiEngine.h"

namespace Veltrane::Localization {
namespace {

// Returns `at` itself if no word begins there, which TagAt() uses to detect a missing name.
size_t WordEnd(std::string_view text, size_t at) {
    auto isPart = [](char c) {
        return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_';
    };
    while (at < text.size() && isPart(text[at])) ++at;
    return at;
}

std::string_view WithoutQuotes(std::string_view value) {
    // Each quote is removed on its own, so a value with only one of them is accepted, too.
    if (value.starts_with('"')) value.remove_prefix(1);
    if (value.ends_with('"')) value.remove_suffix(1);
    return value;
}

std::optional<Color> ColorByName(std::string_view name) {
    static constexpr std::pair<std::string_view, Color> Names[] = {
        {"red", {1, 0, 0, 1}},  {"orange", {1, 0.65f, 0, 1}},    {"yellow", {1, 1, 0, 1}},
        {"blue", {0, 0, 1, 1}}, {"grey", {0.5f, 0.5f, 0.5f, 1}}, {"cyan", {0, 1, 1, 1}}};
    auto wanted = ToLower(name);
    for (auto& [known, color] : Names) {
        if (wanted == known) return color;
    }
    return std::nullopt;
}

/// Whether the value of a tag is a number or a colour, with or without quotes.
bool IsTagValue(std::string_view tag, std::string_view value) {
    value = WithoutQuotes(value);
    if (ToLower(tag) == "color" && ColorByName(value)) return true;
    // Checks only for word characters, not for hexadecimal digits. Thus <color=#xyz> is a tag and
    // isn't shown, but ReadColor() rejects its value and the letters keep their colour.
    if (value.starts_with('#')) return value.size() > 1 && WordEnd(value, 1) == value.size();
    return !value.empty() && value.find_first_not_of("0123456789") == value.npos;
}

/// The tag's name in lower case.
std::string NameOf(std::string_view tag) {
    // Relies on TagAt() having accepted the tag, so that it has at least three bytes.
    auto begin = tag[1] == '/' ? 2u : 1u;
    return ToLower(tag.substr(begin, WordEnd(tag, begin) - begin));
}

using Tags = std::vector<std::string_view>;

void Take(std::string_view tag, Tags& open) {
    // The largest number of tags that can be open at once; further tags are ignored. All open tags are
    // applied to each letter, so without this limit a page of unclosed tags would take seconds.
    constexpr size_t MostOpen = 32;
    if (tag[1] != '/') {
        if (open.size() < MostOpen) open.push_back(tag);
        return;
    }
    // Searches from the innermost tag outwards. In "<b><i></b>", only <b> is closed and <i> stays
    // open; a closing tag without a partner is ignored.
    auto opened = std::find_if(open.rbegin(), open.rend(),
                               [name = NameOf(tag)](auto each) { return NameOf(each) == name; });
    // base() of a reverse iterator refers to the element after it, hence the step by one before
    // the conversion.
    if (opened != open.rend()) open.erase(std::next(opened).base());
}

/// Appends closing and opening tags to `text`, so that the tags in `to` are open instead of those in `from`.
void Change(const Tags& from, const Tags& to, std::string& text) {
    // Tags that both lists share at the beginning stay open. From <b><i> to <b><size=20>, `same`
    // is 1 and "</i><size=20>" is appended.
    auto same = size_t(std::ranges::mismatch(from, to).in1 - from.begin());
    for (auto i = from.size(); i-- > same;) text.append("</").append(NameOf(from[i])).append(">");
    for (auto i = same; i < to.size(); ++i) text += to[i];
}

/// The length in bytes of the tag that begins at this offset. 0 if there is none.
size_t TagAt(std::string_view text, size_t at) {
    // `at` must be within the text. Any word in angle brackets counts as a tag, known or not,
    // whereas the "<" in "1 < 2" has no name after it and remains text.
    if (text[at] != '<') return 0;
    auto isClosing = at + 1 < text.size() && text[at + 1] == '/';
    auto name = at + 1 + isClosing;
    auto end = WordEnd(text, name);
    if (end == name || end == text.size()) return 0;
    if (text[end] == '=' && !isClosing) {
        auto value = end + 1;
        // For "<size=20>", `value` is 6 and `end` becomes 8, so the result is 9. Without a ">",
        // `end` is the text's size and the last line returns 0.
        end = std::min(text.find('>', value), text.size());
        if (!IsTagValue(text.substr(name, value - 1 - name), text.substr(value, end - value))) return 0;
    }
    return end < text.size() && text[end] == '>' ? end + 1 - at : 0;
}

/// Reads a colour's name, or its number like #ff0000, #ff0000ff or #f00.
std::optional<Color> ReadColor(std::string_view value) {
    value = WithoutQuotes(value);
    if (auto named = ColorByName(value)) return named;
    if (value.starts_with('#')) value.remove_prefix(1);
    std::string twice;
    if (value.size() == 3) {
        // Doubles each digit, so f00 becomes ff0000. `twice` is declared outside this block
        // because `value` refers to it afterwards.
        for (auto digit : value) twice.append(2, digit);
        value = twice;
    }
    if (value.size() != 6 && value.size() != 8) return std::nullopt;
    uint32_t bits = 0;
    // The number must use up all characters, otherwise "12zz00" would be read as 12.
    if (std::from_chars(value.data(), value.data() + value.size(), bits, 16).ptr !=
        value.data() + value.size())
        return std::nullopt;
    // Six digits have no alpha, so the colour is made opaque: ff0000 becomes ff0000ff.
    if (value.size() == 6) bits = bits << 8 | 0xFF;
    auto part = [&](int shift) { return float(bits >> shift & 0xFF) / 255; };
    return Color{part(24), part(16), part(8), part(0)};
}

}  // namespace

RichText::Look RichText::TagRun::Apply(Look look, float scale) const {
    // Bold and italic are tracked separately, so that <b> in an italic text gives BoldAndItalic.
    auto isBold = look.style == FontStyle::Bold || look.style == FontStyle::BoldAndItalic;
    auto isItalic = look.style == FontStyle::Italic || look.style == FontStyle::BoldAndItalic;
    for (auto tag : open) {
        auto name = NameOf(tag);
        // Skips "<", the name and "=", which leaves "20>" of "<size=20>"; the next line removes
        // the ">". Tags are applied from the outermost to the innermost, so the innermost size or
        // colour wins.
        auto value = tag.substr(std::min(name.size() + 2, tag.size()));
        if (!value.empty()) value.remove_suffix(1);
        if (name == "b") isBold = true;
        if (name == "i") isItalic = true;
        if (name == "size") look.size = int(float(ParseInteger(value).value_or(look.size)) * scale);
        if (name == "color") look.color = ReadColor(value).value_or(look.color);
    }
    look.style = isBold ? (isItalic ? FontStyle::BoldAndItalic : FontStyle::Bold)
                        : (isItalic ? FontStyle::Italic : FontStyle::Normal);
    return look;
}

std::vector<RichText::TagRun> RichText::Split(std::string_view text, std::string& bare) {
    std::vector<TagRun> runs{{0, {}}};
    for (size_t at = 0; at < text.size();) {
        auto size = TagAt(text, at);
        if (size == 0) {
            // Copying single bytes keeps UTF-8 intact, because "<" never occurs inside a longer
            // character.
            bare += text[at++];
            continue;
        }
        // A new run begins only if letters have followed the last one. "<b><i>x" has one run with
        // both tags, while "a<b>b</b>" has runs at 0, 1 and 2, the last without letters.
        if (runs.back().begin < bare.size()) runs.push_back({uint32_t(bare.size()), runs.back().open});
        Take(text.substr(at, size), runs.back().open);
        at += size;
    }
    return runs;
}

const RichText::TagRun& RichText::RunAt(const std::vector<TagRun>& runs, uint32_t place) {
    // The first run that begins after `place` follows the wanted one. There is always a run before
    // it, because the runs are in ascending order and the first begins at 0.
    return *std::prev(std::ranges::upper_bound(runs, place, {}, &TagRun::begin));
}

std::vector<RichText::Letter> RichText::Layout(std::string_view text, bool hasTags, Font& font,
                                               const TextLayout::Settings& settings, const Rect& area,
                                               const Color& color, float scale) {
    std::string bare;
    auto runs = hasTags ? Split(text, bare) : std::vector<TagRun>{{0, {}}};
    if (!hasTags) bare = text;
    auto laid = TextLayout::Of(bare, font, settings, area);
    std::vector<Letter> letters;
    letters.reserve(laid.letters.size());
    for (auto& line : laid.lines) {
        auto first = letters.size();
        float width = 0;
        for (auto& letter : std::span(laid.letters).subspan(line.first, line.end - line.first)) {
            // Only sizes in tags are multiplied by `scale`; settings.size is used as it is.
            auto look = RunAt(runs, letter.offset).Apply({settings.size, settings.style, color}, scale);
            letters.push_back({letter.character, {width, line.baseline}, look});
            width += font.Advance(letter.character, look.size, look.style);
        }
        // Tags can change the line's width, so it is aligned again. With x 10, width 100, a new
        // width of 80 and an align value of 1, it begins at 10 + 20 / 2 = 20.
        auto begin = line.x + (line.width - width) * float(settings.align) / 2;
        for (auto& letter : std::span(letters).subspan(first)) letter.pen.x += begin;
    }
    return letters;
}

std::string RichText::WithoutTags(std::string_view text) {
    std::string bare;
    Split(text, bare);
    return bare;
}

std::string RichText::LogicalToVisual(std::string_view text) {
    std::string bare;
    auto runs = Split(text, bare);
    std::vector<uint32_t> origins;
    // `origins` holds, for each code point of `ordered`, its byte offset in `bare`, with which its
    // run is found below.
    auto ordered = Bidi::BidiEngine::LogicalToVisual(bare, origins);
    if (runs.size() == 1 && runs[0].open.empty()) return ordered;

    std::string visual;
    const Tags none;
    auto open = &none;
    size_t at = 0;
    for (auto origin : origins) {
        auto& run = RunAt(runs, origin);
        // Reordering can tear a run apart. Its tags are then closed and opened again around each
        // piece.
        Change(*open, run.open, visual);
        open = &run.open;
        auto begin = at;
        NextCodePoint(ordered, at);
        visual.append(ordered, begin, at - begin);
    }
    // Also closes tags that the source left open: "<b>x" becomes "<b>x</b>".
    Change(*open, none, visual);
    return visual;
}

}  // namespace Veltrane::Localization
