#pragma once

// What a figure can do, and what leads from one state to the next. Authors write it as a file, which an
// Animator names in its field "plan":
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

/// Calls a described method on the components beside the Animator, when the clip comes by.
struct ClipEvent {
    static void Describe(TypeBuilder<ClipEvent>& type);
    float at = 0;  ///< seconds into the clip
    std::string call;
    std::string text;
};

/// What such a method may ask for. It may also take just the text, or nothing.
struct AnimationEvent {
    static void Describe(TypeBuilder<AnimationEvent>& type);
    std::string text;
    float weight = 1;  ///< how much of the clip is seen, from 0 to 1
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

    size_t place = 0;  ///< of the parameter
};

struct Transition {
    static void Describe(TypeBuilder<Transition>& type);
    std::string to;
    std::string trigger;          ///< used up by it
    std::vector<Condition> when;  ///< all of them
    /// Share of the state that must have passed. When there is nothing else to wait for: all of it.
    std::optional<float> after;
    float fade = 0.15f;  ///< seconds

    size_t state = 0;  ///< its place in the layer
    std::optional<size_t> triggerPlace;
};

struct AnimationState {
    struct Clip {
        static void Describe(TypeBuilder<Clip>& type);
        std::string name;
        float at = 0;  ///< where on the parameter it is seen alone
        bool isBackwards = false;

        const MotionClip* motion = nullptr;
        const ClipRules* rules = nullptr;
    };
    static void Describe(TypeBuilder<AnimationState>& type);
    std::string name;
    std::vector<Clip> clips;  ///< several: mixed in step; none: the layers below show through
    std::string blendBy;      ///< the parameter that tells how
    float speed = 1;
    std::vector<Transition> next;

    size_t blendPlace = 0;
    bool isLoop = false;
};

struct AnimationLayer {
    static void Describe(TypeBuilder<AnimationLayer>& type);
    std::vector<AnimationState> states;  ///< begins with the first
    std::vector<Transition> fromAny;     ///< tried after those of the state itself
    std::vector<std::string> parts;      ///< that it moves, with all below them; none: the whole figure
    float weight = 1;                    ///< at first; the lowest layer always counts fully

    std::vector<float> partWeights;
};

/// Shared by all figures that live by it.
class AnimatorPlan {
public:
    static void Describe(TypeBuilder<AnimatorPlan>& type);

    std::shared_ptr<MotionSet> motions;
    OrderedMap<std::string, float> parameters;  ///< with their first values; flags and triggers are 0 or 1
    OrderedMap<std::string, ClipRules> clips;   ///< those not named here play once and call nothing
    std::vector<AnimationLayer> layers;

    std::vector<std::string> missedStates;  ///< that were asked for in vain, and told of

    /// Connects all names, once. Unknown ones are errors in the log and have no effect.
    void Prepare();
    size_t Find(std::string_view parameter) const;  ///< its place; for an unknown one how many there are

private:
    size_t Add(const std::string& parameter);
    void Prepare(AnimationLayer& layer);
    void Prepare(Transition& transition, const AnimationLayer& layer);

    bool isReady = false;
};

}  // namespace platform
