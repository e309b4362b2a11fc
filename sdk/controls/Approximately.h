#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

namespace Veltrane::UI {

/// Returns true if two numbers are equal except for rounding errors.
inline bool Approximately(float a, float b) {
    constexpr float Share = 1e-6f, Smallest = 8 * std::numeric_limits<float>::denorm_min();
    return std::abs(a - b) < std::max(Share * std::max(std::abs(a), std::abs(b)), Smallest);
}

}  // namespace Veltrane::UI
