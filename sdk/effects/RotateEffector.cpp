#include "sdk/effects/RotateEffector.h"

#include <algorithm>
#include <cmath>

namespace Veltrane::Effects {

bool RotateEffector::AssignData(std::shared_ptr<Internal::EffectorData> newData) {
    if (!EffectorWith::AssignData(std::move(newData))) return false;
    // ProcessPlayForward() builds the new control points. If the data is incomplete, building them throws an
    // exception, which would keep the effect from creating its other effectors here.
    controlPoints.clear();
    return true;
}

void RotateEffector::BuildControlPoints() {
    constexpr float DegreesBetween = 80;
    auto &start = Data().StartRotation(), &target = Data().TargetRotation();
    auto way = target - start;
    auto longest = std::max({std::abs(way.x), std::abs(way.y), std::abs(way.z)});
    auto parts = static_cast<int>(std::floor(longest / DegreesBetween));
    controlPoints = {Quaternion::FromEuler(start)};
    for (int i = 1; i < parts; ++i) {
        auto share = static_cast<float>(i) / static_cast<float>(parts);
        controlPoints.push_back(Quaternion::FromEuler(start + way * share));
    }
    controlPoints.push_back(Quaternion::FromEuler(target));
}

void RotateEffector::ProcessPlayForward(float t, bool) {
    if (controlPoints.empty()) BuildControlPoints();
    auto last = static_cast<int>(controlPoints.size()) - 1;
    auto place = t * static_cast<float>(last);
    // Clamped, because an animation curve may go below 0 or above 1.
    auto point = std::clamp(static_cast<int>(std::floor(place)), 0, last - 1);
    auto turn = Between(controlPoints[point], controlPoints[point + 1], place - static_cast<float>(point));
    auto& transform = Transform();
    transform.UpdateRotation(TransformationId(), turn);
}

void RegisterRotateEffector(TypeRegistry& types) {
    AddComponent<RotateEffector, Effector>(types, "Veltrane.Effects.RotateEffector");
}

}  // namespace Veltrane::Effects
