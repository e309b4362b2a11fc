#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

namespace Game {

/// To the nearest multiple of the step, halves to the even one.
inline float RoundTo(float value, float step) { return std::nearbyint(value / step) * step; }

/// Whole numbers that stop at the ends of their range instead of starting again at the other one.
inline int32_t Saturated(int64_t value) {
    using Range = std::numeric_limits<int32_t>;
    return static_cast<int32_t>(std::clamp<int64_t>(value, Range::min(), Range::max()));
}
/// Without its decimals; 0 for what is no number.
inline int32_t WholePart(float value) {
    if (std::isnan(value)) return 0;
    return Saturated(static_cast<int64_t>(std::clamp(value, -4e9f, 4e9f)));
}

}  // namespace Game
