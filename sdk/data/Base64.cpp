/*
 * Converts between bytes and Base64 in groups of three bytes and four digits. Decoding uses a
 * table that is the inverse of the alphabet. Foreign characters don't stop the loop but leave a
 * mark in `seen`, which is checked once at the end.
 */
#include "sdk/data/Base64.h"

#include <array>

#include "platform/core/Errors.h"

namespace Veltrane::Serialization {
namespace {

constexpr std::string_view Alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
// Digits are at most 63, so these high bits can't come from a valid one and survive when digits
// are combined with OR.
constexpr uint32_t NoDigit = 0xFF000000;

constexpr auto Digits = [] {
    std::array<uint32_t, 256> digits{};
    digits.fill(NoDigit);
    for (uint32_t i = 0; i < Alphabet.size(); ++i) digits[static_cast<uint8_t>(Alphabet[i])] = i;
    return digits;
}();

}  // namespace

std::string ToBase64(std::span<const std::byte> bytes) {
    // Four bytes give (4 + 2) / 3 * 4 = 8 characters. Filling with '=' first means that put()
    // needn't write the padding.
    std::string text((bytes.size() + 2) / 3 * 4, '=');
    auto to = text.data();
    auto put = [&](size_t i, size_t count) {
        uint32_t bits = 0;
        for (size_t byte = 0; byte < 3; ++byte) {
            bits = bits << 8 | (byte < count ? static_cast<uint32_t>(bytes[i + byte]) : 0);
        }
        // `count` bytes need count + 1 digits. The single byte 77 gives the digits 19 and 16, so
        // the text is "TQ==".
        for (size_t digit = 0; digit <= count; ++digit) to[digit] = Alphabet[bits >> (18 - 6 * digit) & 63];
        to += 4;
    };
    size_t i = 0;
    for (; i + 3 <= bytes.size(); i += 3) put(i, 3);
    if (i < bytes.size()) put(i, bytes.size() - i);
    return text;
}

Bytes FromBase64(std::string_view text) {
    auto padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    if (text.size() % 4 != 0) throw FormatError("The text is not Base64: its length is wrong.");
    Bytes bytes(text.size() / 4 * 3);
    uint32_t seen = 0;
    auto to = bytes.data();
    auto digit = [&](size_t i) {
        // Padding at the end reads as zero. A '=' anywhere else isn't in the alphabet and is
        // rejected.
        return i + padding < text.size() ? Digits[static_cast<uint8_t>(text[i])] : 0;
    };
    for (size_t i = 0; i < text.size(); i += 4) {
        auto bits = digit(i) << 18 | digit(i + 1) << 12 | digit(i + 2) << 6 | digit(i + 3);
        seen |= digit(i) | digit(i + 1) | digit(i + 2) | digit(i + 3);
        *to++ = static_cast<std::byte>(bits >> 16);
        *to++ = static_cast<std::byte>(bits >> 8);
        *to++ = static_cast<std::byte>(bits);
    }
    if (seen & NoDigit) throw FormatError("The text is not Base64: it has foreign characters.");
    // The loop always writes three bytes per group. For "TQ==" the last two are removed and one
    // remains.
    bytes.resize(bytes.size() - padding);
    return bytes;
}

}  // namespace Veltrane::Serialization
