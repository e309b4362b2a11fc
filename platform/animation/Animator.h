#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "platform/animation/AnimatorPlan.h"
#include "platform/scene/Component.h"

namespace platform {

/// Moves the parts of a figure: the objects below this one that have the names of its motions' parts. Poses
/// are set before the late callbacks. Out of sight they stay as they are, and only time and events go on.
class Animator : public Component {
public:
    static void Describe(TypeBuilder<Animator>& type);

    std::shared_ptr<AnimatorPlan> plan;
    float speed = 1;
    OrderedMap<std::string, float> parameters;  ///< that begin with other values than the plan's

    /// Goes to a state of whichever layer has it. One that is already playing goes on; one that has come to
    /// its end starts anew. An unknown one is an error in the log, once.
    void Play(std::string_view state, float fade = 0);
    void PlayState(std::string state) { Play(state, 0.3f); }  ///< for the scene's events
    std::string_view State(int layer = 0) const;              ///< the one that it is in or on its way to

    /// Numbers, and flags as 0 and 1. Those that the plan doesn't know have no effect.
    void Set(std::string_view parameter, float value);
    float Get(std::string_view parameter) const;
    void Trigger(std::string_view parameter) { Set(parameter, 1); }  ///< until a transition uses it up
    void ResetTrigger(std::string_view parameter) { Set(parameter, 0); }

    void SetLayerWeight(int layer, float weight);
    float LayerWeight(int layer) const;

    void OnCreate() override { Prepare(); }
    void OnFrame() override;

private:
    struct Playing {
        const AnimationState* state = nullptr;
        float fade = 0, age = 0;  ///< seconds that it takes to come in, and since it began to
        float at = 0;             ///< share of its length
        bool hasPassed = false;
    };
    struct Layer {
        float weight;
        Playing current{};
        std::vector<Playing> leaving{};  ///< what it replaces, the last one last; mostly none
    };
    struct Due {
        const ClipEvent* event;
        float weight;
    };

    void Prepare();
    void Begin(size_t layer, size_t state, float fade);
    void FollowTransitions(size_t layer);
    bool Allows(const Transition& transition, const Playing& playing) const;
    /// Calls visit(clip, share) for those of the state that are seen now; the shares add up to 1.
    template <class Visit>
    void ForEachClip(const AnimationState& state, Visit visit) const;
    /// Calls visit(playing, share), the current one first.
    template <class Visit>
    static void ForEachPlaying(Layer& layer, Visit visit);
    void Advance(Layer& layer, float seconds);
    void Collect(const AnimationState& state, float from, float to, float weight);
    void RaiseEvents();
    bool IsSeen() const;
    void Pose();
    void FindParts();

    std::shared_ptr<AnimatorPlan> prepared;  ///< the plan that the rest belongs to
    std::vector<Layer> layers;
    std::vector<float> values;            ///< of the plan's parameters
    std::vector<Ref<SceneObject>> parts;  ///< in the order of its motions
    std::vector<Due> due;
    bool isPosed = false;
};

}  // namespace platform
