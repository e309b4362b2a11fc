#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

namespace Game {

/// Rounds to the nearest multiple of `step`. A value in the middle is rounded to the even multiple.
inline float RoundTo(float value, float step) { return std::nearbyint(value / step) * step; }

/// Converts to 32 bits. Values outside the range become its smallest or largest number.
inline int32_t Saturated(int64_t value) {
    using Range = std::numeric_limits<int32_t>;
    return static_cast<int32_t>(std::clamp<int64_t>(value, Range::min(), Range::max()));
}
/// Cuts off the decimals. NaN becomes 0. Values that don't fit into 32 bits become the smallest or largest
/// number that does.
inline int32_t WholePart(float value) {
    if (std::isnan(value)) return 0;
    return Saturated(static_cast<int64_t>(std::clamp(value, -4e9f, 4e9f)));
}

}  // namespace Game
