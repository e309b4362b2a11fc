#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"

namespace platform {

/// How the parts of a figure stand within their parents.
struct PartPoses {
    std::vector<Quaternion> turns;  ///< of each part; mixed ones are no longer of length 1
    std::vector<Vector3> places;    ///< of those that also move
};

/// One recorded movement: "walk", "punch".
struct MotionClip {
    std::string name;
    float length = 0;               ///< seconds; the last frame stands there, in a loop the same as the first
    std::vector<Quaternion> turns;  ///< of each part of the set, frame after frame; neighbours are close
    std::vector<Vector3> places;    ///< of each that moves, likewise
};

/// Movements of the same parts, from one file. They fit every figure with parts of these names.
struct MotionSet {
    static constexpr float FramesPerSecond = 30;
    static void Describe(TypeBuilder<MotionSet>&) {}

    std::vector<std::string> parts;
    std::vector<uint32_t> above;   ///< of each part its parent's place among them, or itself
    std::vector<uint32_t> moving;  ///< which of them also change their place; the others only turn
    PartPoses rest;
    std::vector<MotionClip> clips;

    const MotionClip* Find(std::string_view name) const;
    /// Draws the poses towards where the clip has the parts at a share of its length: by the weight, and for
    /// each part by its own when there are any.
    void Mix(PartPoses& poses, const MotionClip& clip, float at, float weight,
             const std::vector<float>& partWeights) const;
};

}  // namespace platform
