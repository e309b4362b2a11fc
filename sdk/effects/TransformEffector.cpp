#include "sdk/effects/TransformEffector.h"

#include <algorithm>
#include <cmath>

#include "platform/scene/SceneObject.h"

namespace Veltrane::Effects {

Internal::TransformationsController& TransformEffector::Transform() {
    if (!controller) {
        controller = Find<Internal::TransformationsController>();
        if (!controller) controller = Owner().Add<Internal::TransformationsController>();
        // A controller isn't initialized yet if it is new, or if it was copied with its object.
        if (!controller->IsInitialized()) controller->Initialize();
        transformationId = controller->Register(*this);
    }
    return *controller;
}

Quaternion TransformEffector::Between(const Quaternion& from, const Quaternion& to, float share) {
    share = std::clamp(share, 0.0f, 1.0f);
    auto isFar = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w < 0;
    auto own = 1 - share, other = isFar ? -share : share;
    Quaternion mixed{from.x * own + to.x * other, from.y * own + to.y * other, from.z * own + to.z * other,
                     from.w * own + to.w * other};
    auto length = std::sqrt(mixed.x * mixed.x + mixed.y * mixed.y + mixed.z * mixed.z + mixed.w * mixed.w);
    return {mixed.x / length, mixed.y / length, mixed.z / length, mixed.w / length};
}

}  // namespace Veltrane::Effects
