#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"

namespace platform {

/// The pose of a figure: rotations and positions of its parts, relative to their parents.
struct PartPoses {
    /// Rotations, one per part. MotionSet::Mix() leaves them with a length other than 1: normalize them when
    /// all clips are mixed in.
    std::vector<Quaternion> turns;
    std::vector<Vector3> places;  ///< one per entry of MotionSet::moving
};

/// One recorded movement, for example "walk" or "punch".
struct MotionClip {
    std::string name;
    float length = 0;  ///< seconds from the first frame to the last; in a loop, both are the same pose
    /// Frame by frame, one rotation per part. Successive rotations of a part have matching signs, so they can
    /// be interpolated linearly.
    std::vector<Quaternion> turns;
    std::vector<Vector3> places;  ///< frame by frame, one per entry of MotionSet::moving
};

/// The clips of one file, which all move the same parts. They fit every figure whose parts have these names.
struct MotionSet {
    static constexpr float FramesPerSecond = 30;
    static void Describe(TypeBuilder<MotionSet>&) {}

    std::vector<std::string> parts;
    /// For each part, the index of its parent, or the part's own index if it has no parent.
    std::vector<uint32_t> above;
    /// Indices of the parts that also change their position. The other parts only turn.
    std::vector<uint32_t> moving;
    PartPoses rest;
    std::vector<MotionClip> clips;

    const MotionClip* Find(std::string_view name) const;
    /// Blends the clip's pose at `at`, a share of its length, into `poses`. With weight 1 it replaces them.
    /// If `partWeights` isn't empty, it has a factor for the weight of each part.
    void Mix(PartPoses& poses, const MotionClip& clip, float at, float weight,
             const std::vector<float>& partWeights) const;
};

}  // namespace platform
