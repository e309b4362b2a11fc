/*
 * Checks, escapes and indents JSON text in single passes from left to right. The public functions
 * don't call each other and share no changing state, so they need no order of calls. Escaping
 * passes over most bytes with a table lookup and decodes a code point only where the table says
 * that one may need an escape.
 */
#include "sdk/json/JsonUtility.h"

#include <array>

#include "platform/core/Text.h"

namespace Veltrane::Serialization {
namespace {

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

/// For each byte, whether it is a character that must be escaped, or may be the first byte of one.
constexpr auto MayNeedEscape = [] {
    std::array<bool, 256> may{};
    for (int c = 0; c < 0x20; ++c) may[c] = true;
    may['"'] = may['\\'] = may[0x7F] = true;
    // These are the first UTF-8 bytes of the ranges above 0x7F in IsInvisible(), such as 0xE2 for
    // U+200C to U+206F. A range added there needs its first byte here, or its characters are never
    // examined.
    for (auto lead : {0xC2, 0xD8, 0xDC, 0xE1, 0xE2, 0xEF}) may[lead] = true;
    return may;
}();

char ShortEscape(char32_t c) {
    switch (c) {
        case '\b':
            return 'b';
        case '\t':
            return 't';
        case '\n':
            return 'n';
        case '\f':
            return 'f';
        case '\r':
            return 'r';
        case '"':
        case '\\':
            return static_cast<char>(c);
        default:
            return 0;
    }
}

bool IsInvisible(char32_t c) {
    struct Range {
        char32_t first, last;
    };
    // No range goes beyond 0xFFFF, because AppendEscaped() writes exactly four hex digits.
    static constexpr Range ranges[] = {{0, 0x1F},        {0x7F, 0x9F},     {0xAD, 0xAD},     {0x600, 0x604},
                                       {0x70F, 0x70F},   {0x17B4, 0x17B5}, {0x200C, 0x200F}, {0x2028, 0x202F},
                                       {0x2060, 0x206F}, {0xFEFF, 0xFEFF}, {0xFFF0, 0xFFFF}};
    for (auto range : ranges) {
        if (c >= range.first && c <= range.last) return true;
    }
    return false;
}

}  // namespace

bool JsonUtility::IsValidJsonNumber(std::string_view text) {
    auto at = text.begin(), end = text.end();
    auto skipDigits = [&] {
        auto start = at;
        while (at != end && IsDigit(*at)) ++at;
        return at != start;
    };
    if (at != end && *at == '-') ++at;
    // A leading zero must stand alone: in "012" only the 0 is consumed, and the final comparison
    // with the end fails.
    if (at != end && *at == '0') {
        ++at;
    } else if (!skipDigits()) {
        return false;
    }
    if (at != end && *at == '.') {
        ++at;
        if (!skipDigits()) return false;
    }
    if (at != end && (*at == 'e' || *at == 'E')) {
        ++at;
        if (at != end && (*at == '+' || *at == '-')) ++at;
        if (!skipDigits()) return false;
    }
    return at == end;
}

void JsonUtility::AppendEscaped(std::string& json, std::string_view text) {
    // Everything before `written` is already in the output. Unescaped text is left pending and
    // copied in one piece before the next escape or at the end.
    size_t written = 0;
    for (size_t at = 0; at < text.size();) {
        if (!MayNeedEscape[static_cast<uint8_t>(text[at])]) {
            ++at;
            continue;
        }
        auto start = at;
        auto c = NextCodePoint(text, at);
        auto shortEscape = ShortEscape(c);
        if (!shortEscape && !IsInvisible(c)) continue;
        json.append(text, written, start - written);
        written = at;
        if (shortEscape) {
            json += '\\';
            json += shortEscape;
        } else {
            constexpr auto digits = "0123456789abcdef";
            json += "\\u";
            // Takes four bits at a time from the top: U+200C gives 2, 0, 0 and c.
            for (int shift = 12; shift >= 0; shift -= 4) json += digits[c >> shift & 15];
        }
    }
    json.append(text, written);
}

std::string JsonUtility::PrettyPrintJson(std::string_view json) {
    std::string result;
    result.reserve(json.size() + json.size() / 2);
    size_t level = 0;
    bool isQuoted = false;
    size_t backslashes = 0;  // number of backslashes directly before `c`
    auto breakLine = [&] {
        result += '\n';
        result.append(level, '\t');
    };
    for (auto c : json) {
        // A quote counts only after an even number of backslashes: \" stays inside the string,
        // while \\" ends it.
        if (c == '"' && backslashes % 2 == 0) isQuoted = !isQuoted;
        backslashes = c == '\\' ? backslashes + 1 : 0;
        if (isQuoted) {
            result += c;
            continue;
        }
        if (c == '}' || c == ']') {
            // Surplus closing brackets must not make the unsigned level wrap around, which would
            // request a huge indentation.
            if (level > 0) --level;
            breakLine();
        }
        result += c;
        if (c == ':') result += ' ';
        if (c == '{' || c == '[') ++level;
        if (c == '{' || c == '[' || c == ',') breakLine();
    }
    return result;
}

}  // namespace Veltrane::Serialization
