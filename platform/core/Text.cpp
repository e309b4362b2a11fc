/*
 * Converts text between UTF-8 and UTF-16, writes and reads numbers, and fills the placeholders of
 * format strings. The conversions replace malformed input and go on, whereas the parsers return
 * nothing and Format() throws. A floating-point number passes from NumberText() to GeneralText(),
 * which lays out the digits that DigitsOf() finds by a quick multiplication or, in doubtful cases,
 * with std::to_chars. Format() splits a placeholder into index and format and leaves the writing
 * to FormatArgument::As().
 */
#include "platform/core/Text.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdio>

#include "platform/core/Errors.h"

namespace platform {
namespace {

constexpr char32_t Replacement = 0xFFFD;

bool IsSurrogate(char32_t unit) { return unit >= 0xD800 && unit <= 0xDFFF; }

/// A number in scientific notation: `digits`, with the decimal point behind the first digit, times ten to the
/// power of `exponent`. There are no zeros at the end.
struct Significant {
    char digits[24];
    int count;
    int exponent;

    // Drops zeros at the end but keeps at least one digit. 1200 becomes "12" with exponent 3, so
    // the caller must set the exponent separately.
    void Take(const char* from, const char* to) {
        while (to - from > 1 && to[-1] == '0') --to;
        count = static_cast<int>(std::copy(from, to, digits) - digits);
    }
};

constexpr auto PowersOfTen = [] {
    std::array<long double, 28> powers{1};  // a long double can't hold higher ones exactly
    for (size_t i = 1; i < powers.size(); ++i) powers[i] = powers[i - 1] * 10;
    return powers;
}();

/// Finds the digits quickly, by one multiplication. Returns false if the result is too inexact to round it
/// safely, or if the value is too large or too small for this.
bool ScaleToDigits(double value, int digits, Significant& result) {
    int binaryExponent = 0;
    // The value is at least 2^(binaryExponent - 1) and less than twice that, so the logarithm of
    // this lower bound gives the estimate. The value must be finite and above zero, which
    // GeneralText() ensures.
    std::frexp(value, &binaryExponent);
    // The decimal exponent. It may be one too low, which is corrected below.
    auto exponent = static_cast<int>(std::floor((binaryExponent - 1) * 0.30102999566));
    // Leaves one power in reserve: the correction below can move the shift from -26 to -27, which
    // is the last index of the table.
    if (std::abs(digits - 1 - exponent) + 1 >= static_cast<int>(PowersOfTen.size())) return false;
    auto scale = [&] {
        auto shift = digits - 1 - exponent;
        return shift >= 0 ? value * PowersOfTen[shift] : value / PowersOfTen[-shift];
    };
    auto scaled = scale();
    // For 12 with 7 digits the estimate is 0 and scaled is 12000000, one digit too many. With
    // exponent 1 it becomes 1200000.
    if (scaled >= PowersOfTen[digits]) {
        ++exponent;
        scaled = scale();
    }
    auto whole = static_cast<uint64_t>(scaled);
    auto rest = scaled - static_cast<long double>(whole);
    // So close to one half, the rounding error of the scaling could decide the direction.
    // DigitsOf() then takes the exact way.
    if (std::fabs(rest - 0.5L) < 0.01L) return false;
    if (rest > 0.5L) ++whole;
    char text[24];
    auto end = std::to_chars(text, std::end(text), whole).ptr;
    // Rounding up can add a digit: 9.99999996 with 7 digits becomes 10000000, which has 8, so the
    // exponent rises from 0 to 1.
    result.exponent = exponent + static_cast<int>(end - text) - digits;
    result.Take(text, end);
    return true;
}

Significant DigitsOf(double value, int digits) {
    Significant result;
    if (ScaleToDigits(value, digits, result)) return result;
    char text[40];
    auto end = std::to_chars(text, std::end(text), value, std::chars_format::scientific, digits - 1).ptr;
    auto mark = std::find(text, end, 'e');
    // std::from_chars accepts a minus but no plus, so only the plus is skipped.
    std::from_chars(mark + (mark[1] == '+' ? 2 : 1), end, result.exponent);
    // "1.5e+00" becomes "115e+00", and the digits "15" are then taken from the second character
    // on.
    if (digits > 1) std::copy_backward(text, text + 1, text + 2);  // overwrite the decimal point
    result.Take(digits > 1 ? text + 1 : text, mark);
    return result;
}

/// Writes a number with at most `digits` significant digits, in exponent form if it is very large or small.
/// Stored data contains numbers in exactly this form.
std::string GeneralText(double value, int digits) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    if (value == 0) return "0";
    auto [text, count, exponent] = DigitsOf(std::fabs(value), digits);
    char buffer[40];
    auto at = buffer;
    if (value < 0) *at++ = '-';
    // With 7 digits, 1234567 is written in full but 10000000 as "1E+07"; 0.0001 stays, but 0.00001
    // becomes "1E-05".
    if (exponent < -4 || exponent >= digits) {
        *at++ = text[0];
        if (count > 1) *at++ = '.';
        at = std::copy(text + 1, text + count, at);
        *at++ = 'E';
        *at++ = exponent < 0 ? '-' : '+';
        if (std::abs(exponent) < 10) *at++ = '0';
        return {buffer, std::to_chars(at, std::end(buffer), std::abs(exponent)).ptr};
    }
    if (exponent < 0) {
        // For 0.05 the exponent is -2, so three characters, "0.0", go before the digit 5. The
        // limit of -4 above means that the five characters suffice.
        at = std::copy_n("0.000", 1 - exponent, at);
        return {buffer, std::copy(text, text + count, at)};
    }
    // 1200 has the digits "12" and exponent 3, so two zeros are filled in. 12.5 has exponent 1, so
    // two digits go before the point and one behind it.
    auto whole = std::min(count, exponent + 1);
    at = std::copy(text, text + whole, at);
    at = std::fill_n(at, exponent + 1 - whole, '0');
    if (count > whole) *at++ = '.';
    return {buffer, std::copy(text + whole, text + count, at)};
}

// Keeps As() within its buffer of 512: the largest double has 309 digits before the point, which
// makes 375 characters with sign, point and 64 decimals.
constexpr int64_t MostDigits = 64;

std::string WithLeadingZeros(std::string digits, size_t count) {
    if (digits.size() < count) digits.insert(0, count - digits.size(), '0');
    return digits;
}

template <class T>
std::optional<T> ParseWhole(std::string_view text) {
    // std::from_chars rejects a leading plus, so it is removed here, but not from "+-5", which
    // would otherwise pass as -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    T value{};
    auto end = text.data() + text.size();
    auto [at, error] = std::from_chars(text.data(), end, value);
    // Blanks or other characters around the number and values out of range give no result either.
    if (text.empty() || error != std::errc() || at != end) return std::nullopt;
    return value;
}

}  // namespace

// The position must be inside the text. It moves by at least one byte even on malformed input, so
// loops over a text end.
char32_t NextCodePoint(std::string_view text, size_t& position) {
    auto first = static_cast<unsigned char>(text[position++]);
    if (first < 0x80) return first;
    int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    // Bytes from 0x80 to 0xBF can't begin a character, 0xC0 and 0xC1 would only begin overlong
    // forms, and those above 0xF4 lead beyond U+10FFFF.
    if (first < 0xC2 || first > 0xF4) return Replacement;
    char32_t value = first & (0x3F >> more);
    auto start = position;
    for (int i = 0; i < more; ++i) {
        if (position >= text.size() || (text[position] & 0xC0) != 0x80) {
            // Only the first byte is given up, and the next call reads on behind it: E2 41 gives
            // U+FFFD and then "A".
            position = start;
            return Replacement;
        }
        value = value << 6 | (text[position++] & 0x3F);
    }
    static constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
    // Rejects overlong forms, such as E0 80 80 for zero, as well as surrogates and values beyond
    // Unicode.
    if (value < smallest[more] || value > 0x10FFFF || IsSurrogate(value)) {
        position = start;
        return Replacement;
    }
    return value;
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string result;
    result.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        auto value = NextCodePoint(text, at);
        if (value < 0x10000) {
            result += static_cast<char16_t>(value);
        } else {
            // U+1F600 leaves 0xF600, whose upper bits give 0xD83D and whose lower ten bits give
            // 0xDE00.
            value -= 0x10000;
            result += static_cast<char16_t>(0xD800 + (value >> 10));
            result += static_cast<char16_t>(0xDC00 + (value & 0x3FF));
        }
    }
    return result;
}

std::string ToUtf8(char32_t value) {
    if (IsSurrogate(value) || value > 0x10FFFF) value = Replacement;
    if (value < 0x80) return {static_cast<char>(value)};
    auto tail = [&](int shift) { return static_cast<char>(0x80 | ((value >> shift) & 0x3F)); };
    if (value < 0x800) return {static_cast<char>(0xC0 | value >> 6), tail(0)};
    if (value < 0x10000) return {static_cast<char>(0xE0 | value >> 12), tail(6), tail(0)};
    return {static_cast<char>(0xF0 | value >> 18), tail(12), tail(6), tail(0)};
}

std::string ToUtf8(std::u16string_view text) {
    std::string result;
    result.reserve(text.size());
    for (size_t at = 0; at < text.size(); ++at) {
        char32_t value = text[at];
        // A surrogate without its partner isn't combined, and the other ToUtf8() replaces it.
        auto isPair = value >= 0xD800 && value < 0xDC00 && at + 1 < text.size() && text[at + 1] >= 0xDC00 &&
                      text[at + 1] <= 0xDFFF;
        if (isPair) value = 0x10000 + ((value - 0xD800) << 10) + (text[++at] - 0xDC00);
        result += ToUtf8(value);
    }
    return result;
}

std::string ToLower(std::string_view text) {
    std::string result(text);
    for (auto& c : result) {
        // Bytes of multibyte characters are outside this range, so UTF-8 stays intact.
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    }
    return result;
}

std::string_view Trim(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n\v\f";
    auto begin = text.find_first_not_of(blanks);
    if (begin == std::string_view::npos) return {};
    // The result points into the given text and is valid only as long as that is.
    return text.substr(begin, text.find_last_not_of(blanks) - begin + 1);
}

std::string NumberText(float value) { return GeneralText(value, 7); }
std::string NumberText(double value) {
    // Larger values would be rounded up to infinity if they were written with 15 digits.
    constexpr auto MostThatRoundsDown = 1.797693134862315e308;
    auto isNearTheEnd = std::fabs(value) >= MostThatRoundsDown;
    return GeneralText(value, isNearTheEnd ? std::numeric_limits<double>::max_digits10 : 15);
}
std::optional<int64_t> ParseInteger(std::string_view text) { return ParseWhole<int64_t>(text); }
std::optional<double> ParseNumber(std::string_view text) { return ParseWhole<double>(text); }

std::string FormatArgument::As(std::string_view format) const {
    if (format.empty()) return text;
    auto letter = format.front();
    // Without a count, "F" means two decimals and other letters zero digits. A count that isn't a
    // number becomes -1 and ends in the exception.
    auto digits = format.size() == 1 ? (letter == 'F' ? 2 : 0) : ParseInteger(format.substr(1)).value_or(-1);
    if (digits >= 0 && digits <= MostDigits) {
        auto count = static_cast<size_t>(digits);
        char buffer[512];
        if (bits && letter == 'D') {
            // The sign doesn't count as a digit: -5 in the format "D3" becomes "-005".
            auto sign = text.starts_with('-') ? "-" : "";
            return sign + WithLeadingZeros(text.substr(*sign ? 1 : 0), count);
        }
        if (bits && (letter == 'x' || letter == 'X')) {
            // Negative numbers appear as the bits of their own type: an int of 32 bits with the
            // value -1 gives "ffffffff".
            std::string number(buffer, std::to_chars(buffer, std::end(buffer), *bits, 16).ptr);
            if (letter == 'X')
                std::ranges::transform(number, number.begin(), [](char c) { return std::toupper(c); });
            return WithLeadingZeros(std::move(number), count);
        }
        if (real && letter == 'F') {
            auto end = std::to_chars(buffer, std::end(buffer), *real, std::chars_format::fixed, digits).ptr;
            return {buffer, end};
        }
    }
    throw FormatError("\"" + text + "\" cannot be written in the format \"" + std::string(format) + "\".");
}

std::string Format(std::string_view format, std::span<const FormatArgument> arguments) {
    std::string result;
    result.reserve(format.size() + 32);
    for (size_t at = 0; at < format.size(); ++at) {
        auto c = format[at];
        // Must come before the search for placeholders, so that "{{0}}" gives "{0}". A single
        // closing brace outside a placeholder is copied as it is.
        if ((c == '{' || c == '}') && at + 1 < format.size() && format[at + 1] == c) {
            result += c;
            ++at;
            continue;
        }
        if (c != '{') {
            result += c;
            continue;
        }
        auto end = format.find('}', at);
        // Without a closing brace this is empty, so no index is found and the exception follows.
        auto inside = end == std::string_view::npos ? "" : format.substr(at + 1, end - at - 1);
        auto colon = std::min(inside.find(':'), inside.size());
        auto index = ParseInteger(inside.substr(0, colon));
        if (!index || *index < 0 || *index >= static_cast<int64_t>(arguments.size())) {
            throw FormatError("The format \"" + std::string(format) +
                              "\" names an argument that was not given.");
        }
        // "0:x4" passes "x4" on. Without a colon the format is empty and As() returns the plain
        // text.
        result +=
            arguments[static_cast<size_t>(*index)].As(inside.substr(std::min(colon + 1, inside.size())));
        at = end;
    }
    return result;
}

}  // namespace platform
