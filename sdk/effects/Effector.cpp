/*
 * Turns the progress of a behaviour into a curve value and hands it to the effector's forward or
 * reversed method. AssignData() has to supply the data first, as Process() does nothing without
 * it.
 */
#include "sdk/effects/Effector.h"

namespace Veltrane::Effects {

bool Effector::AssignData(std::shared_ptr<Internal::EffectorData> newData) {
    internalData = std::move(newData);
    if (internalData) return true;
    Log::Error("The assigned data is null. Effector can't work properly w/o it. It won't be created.");
    return false;
}

void Effector::Process(const Curve& defaultCurve, const Internal::EffectBehaviour& behaviour,
                       bool transition) {
    if (!internalData) return;
    auto& data = *internalData;
    // With a span from 0.2 to 0.6, progress 0.4 gives 0.5. The input is clamped, so the result
    // stays 0 before the span and 1 after it.
    auto moved = Internal::TransformedLerp(data.spanStart, data.spanEnd, 0, 1, behaviour.Progress, true);
    auto value = (data.overrideAnimationCurve ? data.animationCurve : defaultCurve).At(moved);
    if (behaviour.Data.behaviour == BehaviourType::PlayReverse) {
        ProcessPlayReversed(value, transition);
    } else {
        ProcessPlayForward(value, transition);
    }
}

void RegisterEffector(TypeRegistry& types) { AddComponent<Effector>(types, "Veltrane.Effects.Effector"); }

}  // namespace Veltrane::Effects
