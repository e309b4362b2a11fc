/*
 * Both ranges scale a share from 0 to 1, ends included, taken from the script while it lasts and
 * then from the engine.
 */
#include "platform/core/Random.h"

#include <algorithm>
#include <limits>

namespace platform {

double Random::NextShare() {
    if (!script.empty()) {
        auto share = script.front();
        script.pop_front();
        return share;
    }
    return static_cast<double>(engine() >> 11) / static_cast<double>((uint64_t{1} << 53) - 1);
}

float Random::Range(float from, float to) {
    return static_cast<float>(from + NextShare() * (static_cast<double>(to) - from));
}

int Random::Range(int from, int to) {
    if (to <= from) return from;
    auto count = static_cast<int64_t>(to) - from;
    auto drawn = static_cast<int64_t>(NextShare() * static_cast<double>(count));
    // A share of 1 would reach the excluded end: for 0 to 10, 10 becomes 9.
    return static_cast<int>(from + std::min(drawn, count - 1));
}

}  // namespace platform
