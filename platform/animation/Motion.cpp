#include "platform/animation/Motion.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"

namespace platform {

void MotionSet::Mix(PartPoses& poses, const MotionClip& clip, float at, float weight,
                    const std::vector<float>& partWeights) const {
    auto last = clip.turns.size() / parts.size() - 1;
    auto frame = std::clamp(at, 0.0f, 1.0f) * static_cast<float>(last);
    auto first = static_cast<size_t>(frame), next = std::min(first + 1, last);
    auto share = frame - static_cast<float>(first);
    auto weightOf = [&](size_t part) { return partWeights.empty() ? weight : weight * partWeights[part]; };

    for (size_t i = 0; i < parts.size(); ++i) {
        auto& a = clip.turns[first * parts.size() + i];
        auto& b = clip.turns[next * parts.size() + i];
        auto& pose = poses.turns[i];
        Quaternion turn{a.x + (b.x - a.x) * share, a.y + (b.y - a.y) * share, a.z + (b.z - a.z) * share,
                        a.w + (b.w - a.w) * share};
        auto isOpposite = pose.x * turn.x + pose.y * turn.y + pose.z * turn.z + pose.w * turn.w < 0;
        auto take = weightOf(i), keep = 1 - take;
        if (isOpposite) take = -take;
        pose = {pose.x * keep + turn.x * take, pose.y * keep + turn.y * take, pose.z * keep + turn.z * take,
                pose.w * keep + turn.w * take};
    }
    for (size_t i = 0; i < moving.size(); ++i) {
        auto& a = clip.places[first * moving.size() + i];
        auto& b = clip.places[next * moving.size() + i];
        auto& pose = poses.places[i];
        pose = pose + (a + (b - a) * share - pose) * weightOf(moving[i]);
    }
}

const MotionClip* MotionSet::Find(std::string_view name) const {
    auto found = std::ranges::find(clips, name, &MotionClip::name);
    return found == clips.end() ? nullptr : &*found;
}

void RegisterMotion(TypeRegistry& types) { types.Add<MotionSet>("Platform.MotionSet"); }

}  // namespace platform
