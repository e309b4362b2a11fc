#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "platform/animation/AnimatorPlan.h"
#include "platform/scene/Component.h"

namespace platform {

/// Animates a figure by a plan, see AnimatorPlan.h. It moves the objects below its own object that have the
/// names in MotionSet::parts. Poses are set in OnFrame(), so OnLateFrame() can adjust them. While the figure
/// is outside of the camera's view, its pose stays the same, but time and events go on.
class Animator : public Component {
public:
    static void Describe(TypeBuilder<Animator>& type);

    std::shared_ptr<AnimatorPlan> plan;
    float speed = 1;
    OrderedMap<std::string, float> parameters;  ///< initial values that replace those of the plan

    /// Starts a state, in the first layer that has a state with this name. The state fades in for `fade`
    /// seconds. If it is already playing, it just goes on; if it has ended, it starts again. An unknown state
    /// is logged once as an error.
    void Play(std::string_view state, float fade = 0);
    void PlayState(std::string state) { Play(state, 0.3f); }  ///< for AuthoredCalls in scene files
    std::string_view State(int layer = 0) const;  ///< the current state; during a fade, the new one

    /// Sets a parameter of the plan, for example the speed of a walk. For a flag, pass 0 or 1. Does nothing
    /// if the plan has no parameter with this name.
    void Set(std::string_view parameter, float value);
    float Get(std::string_view parameter) const;
    void Trigger(std::string_view parameter) { Set(parameter, 1); }  ///< stays set until a transition uses it
    void ResetTrigger(std::string_view parameter) { Set(parameter, 0); }

    void SetLayerWeight(int layer, float weight);
    float LayerWeight(int layer) const;

    void OnCreate() override { Prepare(); }
    void OnFrame() override;

private:
    struct Playing {
        const AnimationState* state = nullptr;
        float fade = 0, age = 0;  ///< seconds: duration of the state's fade-in, and time since its start
        float at = 0;             ///< the current time as a share of the state's length, 0 to 1
        bool hasPassed = false;   ///< the state has reached its end at least once
    };
    struct Layer {
        float weight;
        Playing current{};
        std::vector<Playing> leaving{};  ///< earlier states that are still fading out, the newest last
    };
    struct Due {
        const ClipEvent* event;
        float weight;
    };

    void Prepare();
    void Begin(size_t layer, size_t state, float fade);
    void FollowTransitions(size_t layer);
    bool Allows(const Transition& transition, const Playing& playing) const;
    /// Calls visit(clip, share) for each visible clip of the state. The shares add up to 1.
    template <class Visit>
    void ForEachClip(const AnimationState& state, Visit visit) const;
    /// Calls visit(playing, share) for the layer's current state and then for those that are fading out, the
    /// newest first.
    template <class Visit>
    static void ForEachPlaying(Layer& layer, Visit visit);
    void Advance(Layer& layer, float seconds);
    void Collect(const AnimationState& state, float from, float to, float weight);
    void RaiseEvents();
    bool IsSeen() const;
    void Pose();
    void FindParts();

    std::shared_ptr<AnimatorPlan> prepared;  ///< the plan for which the members below were set up
    std::vector<Layer> layers;
    std::vector<float> values;            ///< current values of the plan's parameters
    std::vector<Ref<SceneObject>> parts;  ///< in the order of MotionSet::parts; null for missing parts
    std::vector<Due> due;
    bool isPosed = false;
};

}  // namespace platform
