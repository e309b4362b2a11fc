#pragma once

#include <vector>

#include "sdk/effects/EffectorData.h"

namespace Veltrane::Effects {

/// Who drives an effect: the game's code, or the showing and hiding of the UI element that it is on or below.
enum class ControlMode : int32_t { Independent = 0, Transition = 1, TransitionShow = 2, TransitionHide = 3 };
void DescribeType(TypeBuilder<ControlMode>& type);

enum class BehaviourType : int32_t { Play = 0, PlayReverse = 1, Wait = 2, Loop = 3 };
void DescribeType(TypeBuilder<BehaviourType>& type);

/// What happens in a part of an effect's time.
struct BehaviourData {
    static void Describe(TypeBuilder<BehaviourData>& type);
    BehaviourType behaviour = BehaviourType::Play;
    float lifetimeStart = 0, lifetimeEnd = 1;  ///< as shares of the effect's time
    bool editorPriority = false;               ///< for the editor
    int32_t loopCount = 0;                     ///< passes of a Loop; 0: endless
};

/// An effect as its author set it up.
struct EffectData {
    static void Describe(TypeBuilder<EffectData>& type);
    EffectData MemberwiseClone() const;  ///< all but the durations, which begin anew

    Curve mainEffectCurve{{{0, 0, 0, 0}, {1, 1, 2, 2}}};  ///< of the effectors without their own
    bool ignoreTimeScale = true;
    float durationTime = 1;  ///< seconds
    bool reverseDurationTimeEqual = true;
    float reverseDurationTime = 1;
    std::vector<Internal::EffectorData> effectorData;
    std::vector<BehaviourData> behaviour;  ///< in the order of time
};

namespace Internal {

enum class EffectState : int32_t { Idle = 0, Forward = 1, Reverse = 2 };

/// A file that several effects share.
struct EffectDataContainer {
    static void Describe(TypeBuilder<EffectDataContainer>& type);
    EffectData data;
};

/// A behaviour as it runs.
struct EffectBehaviour {
    BehaviourData Data;
    float Progress = 0;  ///< in its own part of the time
    float lastProgress = -1;
    int32_t LoopCount = 0;

    void Resolve(float time);  ///< of the effect, 0 to 1
    void Reset() { Progress = 0, lastProgress = -1; }
    bool ShouldProcess() const { return lastProgress != Progress; }
    bool MovesEffectors() const {
        return Data.behaviour == BehaviourType::Play || Data.behaviour == BehaviourType::PlayReverse;
    }
};

/// Where t lies between the base's ends, carried over to the target's.
float TransformedLerp(float baseMin, float baseMax, float targetMin, float targetMax, float t,
                      bool clampInput);

}  // namespace Internal
}  // namespace Veltrane::Effects
