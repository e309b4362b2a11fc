#include "platform/animation/Curve.h"

#include <algorithm>
#include <cmath>

#include "platform/core/TypeRegistry.h"

namespace platform {
namespace {

/// Maps a time before the first or after the last key to a time between them.
float Inside(float time, float first, float last, CurveEnds ends) {
    auto length = last - first;
    if (ends == CurveEnds::Clamp || !(length > 0)) return std::clamp(time, first, last);
    auto period = ends == CurveEnds::Loop ? length : 2 * length;
    auto since = std::fmod(time - first, period);
    if (since < 0) since += period;
    return first + (since > length ? period - since : since);
}

}  // namespace

void DescribeType(TypeBuilder<CurveEnds>& type) {
    type.Row("Clamp", CurveEnds::Clamp)
        .Row("Loop", CurveEnds::Loop)
        .Row("BackAndForth", CurveEnds::BackAndForth);
}

void CurveKey::Describe(TypeBuilder<CurveKey>& type) {
    type.Field<&CurveKey::time>()
        .Field<&CurveKey::value>()
        .Field<&CurveKey::inTangent>()
        .Field<&CurveKey::outTangent>();
}

void Curve::Describe(TypeBuilder<Curve>& type) {
    type.Field<&Curve::keys>().Field<&Curve::before>().Field<&Curve::after>();
}

float Curve::At(float time) const {
    if (keys.empty()) return 0;
    auto first = keys.front().time, last = keys.back().time;
    if (time < first || time > last) time = Inside(time, first, last, time < first ? before : after);

    auto next = std::ranges::upper_bound(keys, time, {}, &CurveKey::time);
    if (next == keys.end()) return keys.back().value;
    if (next == keys.begin()) return next->value;  // only if `time` is NaN
    auto& a = *std::prev(next);
    auto& b = *next;
    if (std::isinf(a.outTangent) || std::isinf(b.inTangent)) return a.value;
    auto length = b.time - a.time, s = (time - a.time) / length;
    auto s2 = s * s, s3 = s2 * s;
    return (2 * s3 - 3 * s2 + 1) * a.value + (s3 - 2 * s2 + s) * length * a.outTangent +
           (3 * s2 - 2 * s3) * b.value + (s3 - s2) * length * b.inTangent;
}

void RegisterCurve(TypeRegistry& types) {
    types.Add<CurveEnds>("Platform.CurveEnds");
    types.Add<CurveKey>("Platform.CurveKey");
    types.Add<Curve>("Platform.Curve");
}

}  // namespace platform
