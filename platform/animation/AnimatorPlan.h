#pragma once

// The plan of an Animator: the animation states of a figure, and the transitions between them. It is a JSON
// file, whose path stands in the Animator's field "plan":
//
//     { "motions": "models/clips",
//       "parameters": { "Speed": 0, "Punch": -1 },
//       "clips": { "walk": { "isLoop": true, "events": [{ "at": 0.1, "call": "OnFootstep" }] } },
//       "layers": [
//           { "states": [
//                 { "name": "Move", "blendBy": "Speed",
//                   "clips": [{ "name": "idle" }, { "name": "walk", "at": 1.5 }, { "name": "run", "at": 4 }]
//                   },
//                 { "name": "Punch", "clips": [{ "name": "punch" }], "next": [{ "to": "Move" }] }],
//             "fromAny": [{ "to": "Punch", "when": [{ "parameter": "Punch", "above": -1 }] }] },
//           { "parts": ["spine"], "weight": 0, "states": [ … ] }] }

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/animation/Motion.h"
#include "platform/core/OrderedMap.h"

namespace platform {

/// Calls a method of the components on the Animator's object when the clip reaches a certain time. Their
/// Describe() has to list the method.
struct ClipEvent {
    static void Describe(TypeBuilder<ClipEvent>& type);
    float at = 0;      ///< seconds into the clip
    std::string call;  ///< name of the method
    std::string text;  ///< passed to the method
};

/// The argument of a method that a ClipEvent calls. The method may also take only the text, or no argument.
struct AnimationEvent {
    static void Describe(TypeBuilder<AnimationEvent>& type);
    std::string text;
    float weight = 1;  ///< visible share of the clip while it is blended with others, 0 to 1
};

struct ClipRules {
    static void Describe(TypeBuilder<ClipRules>& type);
    bool isLoop = false;
    std::vector<ClipEvent> events;
};

struct Condition {
    static void Describe(TypeBuilder<Condition>& type);
    std::string parameter;
    std::optional<float> is, above, below;

    size_t place = 0;  ///< index of the parameter in AnimatorPlan::parameters
};

struct Transition {
    static void Describe(TypeBuilder<Transition>& type);
    std::string to;
    std::string trigger;          ///< a parameter that must not be 0; the transition resets it to 0
    std::vector<Condition> when;  ///< all of them must hold
    /// Share of the state's length that must have passed, 0 to 1. The default is 0, or 1 if the transition
    /// has neither a trigger nor conditions.
    std::optional<float> after;
    float fade = 0.15f;  ///< seconds in which the new state fades in

    size_t state = 0;  ///< index of the state `to` in its layer
    std::optional<size_t> triggerPlace;
};

struct AnimationState {
    struct Clip {
        static void Describe(TypeBuilder<Clip>& type);
        std::string name;
        float at = 0;  ///< value of the parameter `blendBy` at which only this clip is visible
        bool isBackwards = false;

        const MotionClip* motion = nullptr;
        const ClipRules* rules = nullptr;
    };
    static void Describe(TypeBuilder<AnimationState>& type);
    std::string name;
    std::vector<Clip> clips;  ///< blended if there are several; if empty, the layer doesn't move the figure
    std::string blendBy;      ///< the parameter that determines how the clips are blended
    float speed = 1;
    std::vector<Transition> next;

    size_t blendPlace = 0;
    bool isLoop = false;
};

struct AnimationLayer {
    static void Describe(TypeBuilder<AnimationLayer>& type);
    std::vector<AnimationState> states;  ///< the first one is the initial state
    std::vector<Transition> fromAny;     ///< allowed from any state; checked after the current state's `next`
    /// The layer moves only these parts of the figure, with their children. If empty, it moves all parts.
    std::vector<std::string> parts;
    float weight = 1;  ///< initial weight, 0 to 1; the first layer always has 1

    std::vector<float> partWeights;
};

/// The content of a plan file, shared by all Animators that use it.
class AnimatorPlan {
public:
    static void Describe(TypeBuilder<AnimatorPlan>& type);

    std::shared_ptr<MotionSet> motions;
    OrderedMap<std::string, float> parameters;  ///< names and initial values; for flags and triggers, 0 or 1
    OrderedMap<std::string, ClipRules> clips;   ///< clips that aren't listed play once and call nothing
    std::vector<AnimationLayer> layers;

    std::vector<std::string> missedStates;  ///< unknown states that Animator::Play() has already logged

    /// Finds the clips, states and parameters that the file refers to by name. Unknown clips and states are
    /// logged as errors, unknown parameters are added with the value 0. Only the first call does anything.
    void Prepare();
    /// Returns the parameter's index, or the number of parameters if it is unknown.
    size_t Find(std::string_view parameter) const;

private:
    size_t Add(const std::string& parameter);
    void Prepare(AnimationLayer& layer);
    void Prepare(Transition& transition, const AnimationLayer& layer);

    bool isReady = false;
};

}  // namespace platform
