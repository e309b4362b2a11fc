#pragma once

#include <cstdint>
#include <vector>

#include "platform/core/TypeOf.h"

namespace platform {

/// What a curve does before its first key and after its last.
enum class CurveEnds : int32_t { Clamp, Loop, BackAndForth };
void DescribeType(TypeBuilder<CurveEnds>& type);

struct CurveKey {
    static void Describe(TypeBuilder<CurveKey>& type);
    float time = 0, value = 0;
    /// Slopes before and after the key. Where a slope is infinite, the value stays constant between the two
    /// keys and jumps at the later one.
    float inTangent = 0, outTangent = 0;
    friend bool operator==(const CurveKey&, const CurveKey&) = default;
};

/// A function of time: a smooth curve through the given keys.
struct Curve {
    static void Describe(TypeBuilder<Curve>& type);

    std::vector<CurveKey> keys;  ///< sorted by time
    CurveEnds before = CurveEnds::Clamp, after = CurveEnds::Clamp;

    float At(float time) const;  ///< 0 without keys
    friend bool operator==(const Curve&, const Curve&) = default;
};

}  // namespace platform
