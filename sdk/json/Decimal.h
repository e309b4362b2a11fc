#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// An exact decimal number as stored data has it: 28 digits and a few more, of which up to 28 stand behind
/// the point. Zeros at the end count as written. For keeping and comparing: it does not calculate.
class Decimal {
public:
    Decimal() = default;

    /// Plain form, an exponent allowed. Digits beyond its reach are rounded; none for what is too large.
    static std::optional<Decimal> Parse(std::string_view number);
    std::string ToString() const;

    /// As binary data has it: the digits as one number, its low part first, then point and sign.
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
