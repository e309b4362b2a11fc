#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// An exact decimal number with 28 digits, up to 28 of them after the point. It keeps zeros at the end: 1.50
/// stays "1.50". Only for storing and comparing numbers; it has no arithmetic.
class Decimal {
public:
    Decimal() = default;

    /// Parses a number such as -12.50 or 1.5e3, and rounds it if it has too many digits. Returns nullopt if
    /// the text isn't a number or the number is too large.
    static std::optional<Decimal> Parse(std::string_view number);
    std::string ToString() const;

    /// The form in binary data: the digits as a 96-bit integer, lowest 32 bits first, then a word with the
    /// number of decimals (from bit 16) and the sign (bit 31).
    using Bits = std::array<uint32_t, 4>;
    Bits Parts() const;
    static std::optional<Decimal> FromParts(const Bits& parts);

    friend bool operator==(const Decimal& a, const Decimal& b);  ///< 1.5 equals 1.50

private:
    using Digits = unsigned __int128;
    static constexpr Digits Largest = (Digits(1) << 96) - 1;
    static constexpr int MostBehindPoint = 28;
    static constexpr uint32_t SignBit = 1u << 31;

    Digits digits = 0;
    int behindPoint = 0;
    bool isNegative = false;
};

}  // namespace Veltrane
