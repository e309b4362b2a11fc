/*
 * Converts a Guid to text and back. Both directions use the same table of places, so a parsed text
 * is printed with the same digits, in lower case.
 */
#include "sdk/data/Guid.h"

#include <charconv>

namespace Veltrane {
namespace {

constexpr size_t TextLength = 36;

/// Position of each byte's two digits in the text.
constexpr std::array<size_t, 16> Places{6, 4, 2, 0, 11, 9, 16, 14, 19, 21, 24, 26, 28, 30, 32, 34};

bool IsBetweenGroups(size_t place) { return place == 8 || place == 13 || place == 18 || place == 23; }

}  // namespace

std::optional<Guid> Guid::Parse(std::string_view text) {
    if (text.size() != TextLength) return std::nullopt;
    for (size_t i = 0; i < text.size(); ++i) {
        // Rejects a hyphen among the digits as well as a missing one.
        if (IsBetweenGroups(i) != (text[i] == '-')) return std::nullopt;
    }
    Guid guid;
    for (size_t i = 0; i < Places.size(); ++i) {
        auto digits = text.data() + Places[i];
        // Byte 0 comes from places 6 and 7, so "00112233" gives 33, 22, 11, 00. Both digits must
        // be consumed, or "1g" would pass as 1.
        if (std::from_chars(digits, digits + 2, guid.bytes[i], 16).ptr != digits + 2) return std::nullopt;
    }
    return guid;
}

std::string Guid::ToString() const {
    std::string text(TextLength, '-');
    for (size_t i = 0; i < Places.size(); ++i) {
        text[Places[i]] = "0123456789abcdef"[bytes[i] >> 4];
        text[Places[i] + 1] = "0123456789abcdef"[bytes[i] & 15];
    }
    return text;
}

}  // namespace Veltrane
