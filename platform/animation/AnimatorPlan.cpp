#include "platform/animation/AnimatorPlan.h"

#include <algorithm>

#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"

namespace platform {

void ClipEvent::Describe(TypeBuilder<ClipEvent>& type) {
    type.Field<&ClipEvent::at>().Field<&ClipEvent::call>().Field<&ClipEvent::text>();
}

void AnimationEvent::Describe(TypeBuilder<AnimationEvent>& type) {
    type.Field<&AnimationEvent::text>().Field<&AnimationEvent::weight>();
}

void ClipRules::Describe(TypeBuilder<ClipRules>& type) {
    type.Field<&ClipRules::isLoop>().Field<&ClipRules::events>();
}

void Condition::Describe(TypeBuilder<Condition>& type) {
    type.Field<&Condition::parameter>()
        .Field<&Condition::is>()
        .Field<&Condition::above>()
        .Field<&Condition::below>();
}

void Transition::Describe(TypeBuilder<Transition>& type) {
    type.Field<&Transition::to>()
        .Field<&Transition::trigger>()
        .Field<&Transition::when>()
        .Field<&Transition::after>()
        .Field<&Transition::fade>();
}

void AnimationState::Clip::Describe(TypeBuilder<Clip>& type) {
    type.Field<&Clip::name>().Field<&Clip::at>().Field<&Clip::isBackwards>();
}

void AnimationState::Describe(TypeBuilder<AnimationState>& type) {
    type.Field<&AnimationState::name>()
        .Field<&AnimationState::clips>()
        .Field<&AnimationState::blendBy>()
        .Field<&AnimationState::speed>()
        .Field<&AnimationState::next>();
}

void AnimationLayer::Describe(TypeBuilder<AnimationLayer>& type) {
    type.Field<&AnimationLayer::states>()
        .Field<&AnimationLayer::fromAny>()
        .Field<&AnimationLayer::parts>()
        .Field<&AnimationLayer::weight>();
}

void AnimatorPlan::Describe(TypeBuilder<AnimatorPlan>& type) {
    type.Field<&AnimatorPlan::motions>()
        .Field<&AnimatorPlan::parameters>()
        .Field<&AnimatorPlan::clips>()
        .Field<&AnimatorPlan::layers>();
}

void AnimatorPlan::Prepare() {
    if (isReady) return;
    isReady = true;
    if (!motions) {
        EngineLog::Error("An animator's plan has no motions.");
        layers.clear();
    }
    for (auto [name, rules] : clips) {
        std::ranges::stable_sort(rules.events, {}, &ClipEvent::at);
        if (motions && !motions->Find(name)) EngineLog::Error(Format("There is no clip '{0}'.", name));
    }
    std::erase_if(layers, [](const AnimationLayer& layer) { return layer.states.empty(); });
    for (auto& layer : layers) Prepare(layer);
}

void AnimatorPlan::Prepare(AnimationLayer& layer) {
    static const ClipRules Once;
    for (auto& state : layer.states) {
        std::erase_if(state.clips, [&](AnimationState::Clip& clip) {
            clip.motion = motions->Find(clip.name);
            auto rules = clips.Find(clip.name);
            clip.rules = rules ? rules : &Once;
            if (!clip.motion)
                EngineLog::Error(Format("State '{0}' lacks clip '{1}'.", state.name, clip.name));
            return !clip.motion;
        });
        std::ranges::stable_sort(state.clips, {}, &AnimationState::Clip::at);
        if (!state.blendBy.empty()) {
            state.blendPlace = Add(state.blendBy);
        } else if (state.clips.size() > 1) {
            EngineLog::Error(
                Format("State '{0}' mixes clips, but names no parameter to blend by.", state.name));
            state.clips.erase(state.clips.begin() + 1, state.clips.end());
        }
        state.isLoop = state.clips.empty() || state.clips[0].rules->isLoop;
        for (auto& transition : state.next) Prepare(transition, layer);
    }
    for (auto& transition : layer.fromAny) Prepare(transition, layer);

    if (layer.parts.empty()) return;
    for (size_t i = 0; i < motions->parts.size(); ++i) {
        auto above = motions->above[i];
        auto isNamed = std::ranges::find(layer.parts, motions->parts[i]) != layer.parts.end();
        layer.partWeights.push_back(isNamed || (above != i && layer.partWeights[above] > 0) ? 1.0f : 0.0f);
    }
}

void AnimatorPlan::Prepare(Transition& transition, const AnimationLayer& layer) {
    auto found = std::ranges::find(layer.states, transition.to, &AnimationState::name);
    transition.state = found - layer.states.begin();
    if (found == layer.states.end()) {
        EngineLog::Error(Format("A transition leads to state '{0}', which its layer lacks.", transition.to));
    }
    if (!transition.trigger.empty()) transition.triggerPlace = Add(transition.trigger);
    for (auto& condition : transition.when) condition.place = Add(condition.parameter);
    if (!transition.after)
        transition.after = transition.trigger.empty() && transition.when.empty() ? 1.0f : 0.0f;
}

size_t AnimatorPlan::Find(std::string_view parameter) const {
    size_t place = 0;
    for (auto [name, value] : parameters) {
        if (name == parameter) break;
        ++place;
    }
    return place;
}

size_t AnimatorPlan::Add(const std::string& parameter) {
    parameters.TryAdd(parameter, 0);
    return Find(parameter);
}

void RegisterAnimatorPlan(TypeRegistry& types) { types.Add<AnimatorPlan>("Platform.AnimatorPlan"); }

}  // namespace platform
