/*
 * Changes the case of UTF-8 text, trims and shortens it, and detects letters written from right to
 * left. The functions walk through the text with NextCodePoint(), which moves the byte position
 * past one character, so they never cut a character in half. Casing holds the rules of a language
 * for single characters; Map() applies such a rule to a whole text, while ToSentenceCase() runs
 * its own loop because it also drops some white space.
 */
#include "sdk/json/TextUtility.h"

#include <algorithm>
#include <clocale>
#include <cwctype>
#include <iterator>
#include <utility>

#include "platform/core/Errors.h"
#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "platform/device/Device.h"

namespace Veltrane::Utility {
namespace {

// Both ends belong to the range.
struct Range {
    char32_t first, last;
};

/// Letters that are written from right to left: the Unicode classes R (for example Hebrew) and AL (Arabic).
constexpr Range RightToLeftLetters[] = {
    {0x05BE, 0x05BE},   {0x05C0, 0x05C0},   {0x05C3, 0x05C3},   {0x05C6, 0x05C6},   {0x05D0, 0x05EA},
    {0x05F0, 0x05F4},   {0x0608, 0x0608},   {0x060B, 0x060B},   {0x060D, 0x060D},   {0x061B, 0x061B},
    {0x061E, 0x064A},   {0x066D, 0x066F},   {0x0671, 0x06D5},   {0x06E5, 0x06E6},   {0x06EE, 0x06EF},
    {0x06FA, 0x070D},   {0x0710, 0x0710},   {0x0712, 0x072F},   {0x074D, 0x07A5},   {0x07B1, 0x07B1},
    {0x07C0, 0x07EA},   {0x07F4, 0x07F5},   {0x07FA, 0x07FA},   {0x0800, 0x0815},   {0x081A, 0x081A},
    {0x0824, 0x0824},   {0x0828, 0x0828},   {0x0830, 0x083E},   {0x0840, 0x0858},   {0x085E, 0x085E},
    {0x200F, 0x200F},   {0xFB1D, 0xFB1D},   {0xFB1F, 0xFB28},   {0xFB2A, 0xFB36},   {0xFB38, 0xFB3C},
    {0xFB3E, 0xFB3E},   {0xFB40, 0xFB41},   {0xFB43, 0xFB44},   {0xFB46, 0xFBC1},   {0xFBD3, 0xFD3D},
    {0xFD50, 0xFD8F},   {0xFD92, 0xFDC7},   {0xFDF0, 0xFDFC},   {0xFE70, 0xFE74},   {0xFE76, 0xFEFC},
    {0x10800, 0x10805}, {0x10808, 0x10808}, {0x1080A, 0x10835}, {0x10837, 0x10838}, {0x1083C, 0x1083C},
    {0x1083F, 0x10855}, {0x10857, 0x1085F}, {0x10900, 0x1091B}, {0x10920, 0x10939}, {0x1093F, 0x1093F},
    {0x10A00, 0x10A00}, {0x10A10, 0x10A13}, {0x10A15, 0x10A17}, {0x10A19, 0x10A33}, {0x10A40, 0x10A47},
    {0x10A50, 0x10A58}, {0x10A60, 0x10A7F}, {0x10B00, 0x10B35}, {0x10B40, 0x10B55}, {0x10B58, 0x10B72},
    {0x10B78, 0x10B7F}};

// Finds the first range that doesn't end before the letter, then checks that it has begun. For
// 0x05D5 that is 0x05D0 to 0x05EA, a match; for 0x0600 it is 0x0608, which begins too late. The
// binary search needs the table sorted and without overlaps, so insert new ranges in order.
bool IsRightToLeft(char32_t letter) {
    auto range = std::ranges::lower_bound(RightToLeftLetters, letter, {}, &Range::last);
    return range != std::end(RightToLeftLetters) && range->first <= letter;
}

// A fixed list, so the result doesn't depend on the locale of the process.
bool IsWhiteSpace(char32_t c) {
    return (c >= 0x09 && c <= 0x0D) || c == 0x20 || c == 0x85 || c == 0xA0 || c == 0x1680 ||
           (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F ||
           c == 0x3000;
}

/// Changes the case of single characters according to a language. The number of characters never changes: "ß"
/// stays "ß" in upper case.
class Casing {
public:
    explicit Casing(std::string_view culture)
        : hasDotlessI(culture.starts_with("tr") || culture.starts_with("az")) {}

    // The dotted and dotless "i" of Turkish and Azerbaijani must be handled first, because the C
    // library maps letters here without knowing the language.
    char32_t Upper(char32_t letter) const {
        if (hasDotlessI && letter == U'i') return U'İ';
        return static_cast<char32_t>(towupper_l(static_cast<wint_t>(letter), Letters()));
    }
    char32_t Lower(char32_t letter) const {
        if (hasDotlessI && letter == U'I') return U'ı';
        // Outside these languages "İ" stays as it is, because its full lower case is "i" with a
        // combining dot, which is two characters.
        if (letter == U'İ') return hasDotlessI ? U'i' : letter;
        return static_cast<char32_t>(towlower_l(static_cast<wint_t>(letter), Letters()));
    }
    static bool IsLetter(char32_t letter) { return iswalpha_l(static_cast<wint_t>(letter), Letters()); }

private:
    // Created once and kept until the process ends, so the locale set for the process has no
    // influence. Without "C.UTF-8", the "C" locale takes over, which changes the case of ASCII
    // letters only.
    static locale_t Letters() {
        static const auto unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
        static const auto letters = unicode ? unicode : newlocale(LC_CTYPE_MASK, "C", nullptr);
        return letters;
    }
    bool hasDotlessI;
};

template <class Change>
std::string Map(std::string_view text, Change change) {
    std::string changed;
    // Only a first estimate: the result may need more bytes, as when "i" becomes "İ".
    changed.reserve(text.size());
    for (size_t at = 0; at < text.size();) changed += ToUtf8(change(NextCodePoint(text, at)));
    return changed;
}

/// Characters that continue a word: apostrophes as in "don't", digits as in "b2b", and combining accents.
bool JoinsLetters(char32_t c) {
    return c == U'\'' || c == U'\u2019' || (c >= U'0' && c <= U'9') || (c >= 0x300 && c <= 0x36F);
}

std::string_view TrimWhiteSpace(std::string_view text) {
    // These start values leave `begin` at or behind `end` if no visible character is found, so
    // empty and blank texts give an empty view. For " a b " they become 1 and 4, which gives "a
    // b".
    size_t begin = text.size(), end = 0;
    for (size_t at = 0; at < text.size();) {
        auto start = at;
        if (IsWhiteSpace(NextCodePoint(text, at))) continue;
        begin = std::min(begin, start);
        end = at;
    }
    return begin < end ? text.substr(begin, end - begin) : std::string_view();
}

}  // namespace

void DescribeType(TypeBuilder<TextCaseFormat>& type) {
    type.Row("Raw", TextCaseFormat::Raw)
        .Row("UpperCase", TextCaseFormat::UpperCase)
        .Row("LowerCase", TextCaseFormat::LowerCase)
        .Row("SentenceCase", TextCaseFormat::SentenceCase)
        .Row("TitleCase", TextCaseFormat::TitleCase);
}

std::string TextUtility::CurrentCulture() {
    auto& facts = Device::Current().facts;
    return facts.language + '-' + facts.region;
}

// The switch has no default; a value outside the enumeration reaches the exception at the end.
std::string TextUtility::ToCase(std::string_view item, TextCaseFormat format, std::string_view culture) {
    switch (format) {
        case TextCaseFormat::Raw:
            return std::string(item);
        case TextCaseFormat::UpperCase:
            return ToUpperCase(item, culture);
        case TextCaseFormat::LowerCase:
            return ToLowerCase(item, culture);
        case TextCaseFormat::SentenceCase:
            return ToSentenceCase(item, '.', culture);
        case TextCaseFormat::TitleCase:
            return ToTitleCase(item, culture);
    }
    throw ArgumentOutOfRangeError("format", "Unsupported TextCaseFormat");
}

std::string TextUtility::ToUpperCase(std::string_view item, std::string_view culture) {
    return Map(item, [casing = Casing(culture)](char32_t letter) { return casing.Upper(letter); });
}

std::string TextUtility::ToLowerCase(std::string_view item, std::string_view culture) {
    return Map(item, [casing = Casing(culture)](char32_t letter) { return casing.Lower(letter); });
}

// Puts everything in lower case first, then raises the first letter of each word: "DON'T b2b"
// becomes "Don't B2b".
std::string TextUtility::ToTitleCase(std::string_view item, std::string_view culture) {
    Casing current(CurrentCulture());
    bool isInWord = false;
    return Map(ToLowerCase(item, culture), [&](char32_t letter) {
        auto isLetter = Casing::IsLetter(letter);
        // Must be computed before `isInWord` is updated, or no letter would ever count as the
        // first of its word.
        auto begins = isLetter && !isInWord;
        // Apostrophes, digits and accents only continue a word that a letter has begun.
        isInWord = isLetter || (isInWord && JoinsLetters(letter));
        return begins ? current.Upper(letter) : letter;
    });
}

// Raises the first visible character of each sentence and lowers the rest: "hello WORLD.  next"
// becomes "Hello world.  Next". A digit also opens a sentence, so "1 Apple" becomes "1 apple". The
// delimiter should be ASCII, because it is added as a single byte.
std::string TextUtility::ToSentenceCase(std::string_view item, char delimiter, std::string_view culture) {
    Casing casing(culture);
    std::string sentences, blanks;
    bool isInSentence = false;
    auto text = TrimWhiteSpace(item);
    for (size_t at = 0; at < text.size();) {
        auto letter = NextCodePoint(text, at);
        if (letter == static_cast<unsigned char>(delimiter)) {
            sentences += delimiter;
            blanks.clear();  // white space between two delimiters is left out
            isInSentence = false;
        } else if (isInSentence) {
            sentences += ToUtf8(casing.Lower(letter));
        } else if (IsWhiteSpace(letter)) {
            // Held back until it is known what follows: a new sentence gets the white space,
            // another delimiter discards it. So "a. . b" becomes "A.. B".
            blanks += ToUtf8(letter);
        } else {
            sentences += std::exchange(blanks, {}) + ToUtf8(casing.Upper(letter));
            isInSentence = true;
        }
    }
    return sentences;
}

std::string TextUtility::GetNonWrappedVisualStringFromBdiString(std::string_view text, bool /*rightToLeft*/,
                                                                TextCaseFormat caseFormat,
                                                                std::string_view cultureInfo) {
    return ToCase(text, caseFormat, cultureInfo);
}

bool TextUtility::IsAnyCharacterRightToLeft(std::string_view text) {
    for (size_t at = 0; at < text.size();) {
        if (IsRightToLeft(NextCodePoint(text, at))) return true;
    }
    return false;
}

// The position is a byte offset and must be at the start of a character. From the end of the text
// on, the result is false.
bool TextUtility::IsCharacterRAndAlCat(std::string_view text, size_t positionInText) {
    return positionInText < text.size() && IsRightToLeft(NextCodePoint(text, positionInText));
}

std::string TextUtility::RemoveWhitespaces(std::string_view input) {
    std::string rest;
    for (size_t at = 0; at < input.size();) {
        auto start = at;
        // Copies the original bytes of the character instead of encoding it again.
        if (!IsWhiteSpace(NextCodePoint(input, at))) rest += input.substr(start, at - start);
    }
    return rest;
}

// Counts in UTF-16 units, so a character from 0x10000 on takes two. "a😀b" with a limit of 2 gives
// "a", because the emoji would bring the count to 3; a limit of 3 gives "a😀".
std::string TextUtility::Truncate(std::string_view input, size_t maxChars) {
    size_t at = 0;
    for (size_t units = 0; at < input.size();) {
        // `at` moves on only after the character is known to fit, so it always marks the end of
        // the part to keep.
        auto next = at;
        units += NextCodePoint(input, next) >= 0x10000 ? 2 : 1;
        if (units > maxChars) break;
        at = next;
    }
    return std::string(input.substr(0, at));
}

void RegisterTextUtility(TypeRegistry& types) {
    types.Add<TextCaseFormat>("Veltrane.Utility.TextCaseFormat");
}

}  // namespace Veltrane::Utility
