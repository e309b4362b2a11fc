#pragma once

#include <vector>

#include "sdk/effects/EffectorData.h"

namespace Veltrane::Effects {

/// When an effect plays. An Independent effect is started by code or by playAutomatically. The others play
/// when the UI element that contains them shows or hides: Transition in both cases, TransitionShow and
/// TransitionHide in only one of them.
enum class ControlMode : int32_t { Independent = 0, Transition = 1, TransitionShow = 2, TransitionHide = 3 };
void DescribeType(TypeBuilder<ControlMode>& type);

enum class BehaviourType : int32_t { Play = 0, PlayReverse = 1, Wait = 2, Loop = 3 };
void DescribeType(TypeBuilder<BehaviourType>& type);

/// One part of an effect's timeline.
struct BehaviourData {
    static void Describe(TypeBuilder<BehaviourData>& type);
    BehaviourType behaviour = BehaviourType::Play;
    float lifetimeStart = 0, lifetimeEnd = 1;  ///< 0 to 1, as shares of the effect's duration
    bool editorPriority = false;               ///< used only by the editor
    int32_t loopCount = 0;  ///< only for a Loop: how many times the effect plays; 0 means endlessly
};

/// The settings of an effect, as stored in a scene or in an EffectDataContainer.
struct EffectData {
    static void Describe(TypeBuilder<EffectData>& type);
    /// Copies everything except the settings for durations, which get their default values.
    EffectData MemberwiseClone() const;

    Curve mainEffectCurve{{{0, 0, 0, 0}, {1, 1, 2, 2}}};  ///< used by effectors without a curve of their own
    bool ignoreTimeScale = true;
    float durationTime = 1;                ///< seconds
    bool reverseDurationTimeEqual = true;  ///< if true, playing backward also lasts durationTime
    float reverseDurationTime = 1;         ///< seconds; used if reverseDurationTimeEqual is false
    std::vector<Internal::EffectorData> effectorData;
    std::vector<BehaviourData> behaviour;  ///< in chronological order
};

namespace Internal {

enum class EffectState : int32_t { Idle = 0, Forward = 1, Reverse = 2 };

/// An asset file with the data of an effect. Several effects can share it.
struct EffectDataContainer {
    static void Describe(TypeBuilder<EffectDataContainer>& type);
    EffectData data;
};

/// The running state of one behaviour of an effect.
struct EffectBehaviour {
    BehaviourData Data;
    float Progress = 0;  ///< 0 to 1 within the behaviour's part of the timeline
    float lastProgress = -1;
    int32_t LoopCount = 0;

    void Resolve(float time);  ///< sets Progress; `time` is the effect's progress, 0 to 1
    void Reset() { Progress = 0, lastProgress = -1; }
    bool ShouldProcess() const { return lastProgress != Progress; }
    bool MovesEffectors() const {
        return Data.behaviour == BehaviourType::Play || Data.behaviour == BehaviourType::PlayReverse;
    }
};

/// Maps t from the range baseMin to baseMax linearly onto targetMin to targetMax. With `clampInput`, t is
/// first limited to the base range.
float TransformedLerp(float baseMin, float baseMax, float targetMin, float targetMax, float t,
                      bool clampInput);

}  // namespace Internal
}  // namespace Veltrane::Effects
