/*
 * Describes the settings of an effect to the type registry and does the arithmetic of its
 * timeline. Whenever an effect shows a point, it calls Resolve() on its behaviours, which turns
 * the overall progress into a progress within each one's part. Effector::Process() then applies
 * TransformedLerp() again, to map that progress onto the effector's own span.
 */
#include "sdk/effects/EffectData.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"

namespace Veltrane::Effects {

void DescribeType(TypeBuilder<ControlMode>& type) {
    type.Row("Independent", ControlMode::Independent)
        .Row("Transition", ControlMode::Transition)
        .Row("TransitionShow", ControlMode::TransitionShow)
        .Row("TransitionHide", ControlMode::TransitionHide);
}

void DescribeType(TypeBuilder<BehaviourType>& type) {
    type.Row("Play", BehaviourType::Play)
        .Row("PlayReverse", BehaviourType::PlayReverse)
        .Row("Wait", BehaviourType::Wait)
        .Row("Loop", BehaviourType::Loop);
}

void BehaviourData::Describe(TypeBuilder<BehaviourData>& type) {
    type.Field<&BehaviourData::behaviour>()
        .Field<&BehaviourData::lifetimeStart>()
        .Field<&BehaviourData::lifetimeEnd>()
        .Field<&BehaviourData::editorPriority>()
        .Field<&BehaviourData::loopCount>();
}

void EffectData::Describe(TypeBuilder<EffectData>& type) {
    type.Field<&EffectData::mainEffectCurve>()
        .Field<&EffectData::ignoreTimeScale>()
        .Field<&EffectData::durationTime>()
        .Field<&EffectData::reverseDurationTimeEqual>()
        .Field<&EffectData::reverseDurationTime>()
        .Field<&EffectData::effectorData>()
        .Field<&EffectData::behaviour>();
}

EffectData EffectData::MemberwiseClone() const {
    // Fields are copied one by one, so a field added to EffectData keeps its default in the copy
    // unless it is also added here.
    EffectData copy;
    copy.mainEffectCurve = mainEffectCurve;
    copy.ignoreTimeScale = ignoreTimeScale;
    copy.effectorData = effectorData;
    copy.behaviour = behaviour;
    return copy;
}

namespace Internal {

void EffectDataContainer::Describe(TypeBuilder<EffectDataContainer>& type) {
    type.Field<&EffectDataContainer::data>();
}

float TransformedLerp(float baseMin, float baseMax, float targetMin, float targetMax, float t,
                      bool clampInput) {
    constexpr float ShortestBase = 0.001f;
    // An empty base range would divide by zero, so it is widened slightly. With both ends at 0.5,
    // t = 0.5 gives the target's start, and from t = 0.501 on its end is reached.
    if (baseMin == baseMax) baseMax += ShortestBase;
    if (clampInput) t = std::max(baseMin, std::min(baseMax, t));
    return targetMin + (targetMax - targetMin) * (t - baseMin) / (baseMax - baseMin);
}

void EffectBehaviour::Resolve(float time) {
    lastProgress = Progress;
    auto inside =
        TransformedLerp(Data.lifetimeStart, Data.lifetimeEnd, 0, 1, std::clamp(time, 0.0f, 1.0f), false);
    Progress = std::clamp(inside, 0.0f, 1.0f);
}

}  // namespace Internal

void RegisterEffectData(TypeRegistry& types) {
    types.Add<ControlMode>("Veltrane.Effects.ControlMode");
    types.Add<BehaviourType>("Veltrane.Effects.BehaviourType");
    types.Add<BehaviourData>("Veltrane.Effects.BehaviourData");
    types.Add<EffectData>("Veltrane.Effects.EffectData");
    types.Add<Internal::EffectDataContainer>("Veltrane.Effects.Internal.EffectDataContainer");
}

}  // namespace Veltrane::Effects
