/*
 * Blends linearly between the two scales in the data and applies the result either relative to the
 * normal scale or as an absolute value.
 */
#include "sdk/effects/ScaleEffector.h"

namespace Veltrane::Effects {

void ScaleEffector::ProcessPlayForward(float t, bool) {
    auto from = Data().ReflectedFrom(), to = Data().ReflectedTo();
    // From 1 to 2, a t of 0.5 gives 1.5. A t above 1 goes past the target.
    auto scale = from + (to - from) * t;
    auto& transform = Transform();
    if (Data().UseRelativeScale()) {
        transform.UpdateRelativeScale(TransformationId(), scale);
    } else {
        transform.SetAbsoluteScale(TransformationId(), scale);
    }
}

void RegisterScaleEffector(TypeRegistry& types) {
    AddComponent<ScaleEffector, Effector>(types, "Veltrane.Effects.ScaleEffector");
}

}  // namespace Veltrane::Effects
