#include "platform/animation/Animator.h"

#include <algorithm>

#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "platform/render/Camera.h"
#include "platform/render/Scenery.h"
#include "platform/scene/World.h"

namespace platform {

void Animator::Describe(TypeBuilder<Animator>& type) {
    type.Field<&Animator::plan>().Field<&Animator::speed>().Field<&Animator::parameters>().Method(
        "PlayState", &Animator::PlayState);
}

void Animator::Prepare() {
    if (prepared == plan) return;
    prepared = plan;
    layers.clear();
    values.clear();
    parts.clear();
    if (!plan) return;
    plan->Prepare();
    for (auto [name, value] : plan->parameters) {
        auto own = parameters.Find(name);
        values.push_back(own ? *own : value);
    }
    for (auto& layer : plan->layers) {
        layers.push_back({layer.weight});
        Begin(layers.size() - 1, 0, 0);
    }
}

// Starting states, and setting parameters and weights

void Animator::Begin(size_t layer, size_t state, float fade) {
    constexpr size_t MostLeaving = 3;
    auto& [weight, current, leaving] = layers[layer];
    if (fade <= 0) {
        leaving.clear();
    } else {
        if (leaving.size() == MostLeaving) leaving.erase(leaving.begin());
        leaving.push_back(current);
    }
    current = {&prepared->layers[layer].states[state], fade};
}

void Animator::Play(std::string_view name, float fade) {
    Prepare();
    for (size_t layer = 0; layer < layers.size(); ++layer) {
        auto& states = prepared->layers[layer].states;
        auto found = std::ranges::find(states, name, &AnimationState::name);
        if (found == states.end()) continue;
        auto& current = layers[layer].current;
        auto hasEnded = !found->isLoop && current.hasPassed;
        if (current.state != &*found || hasEnded) Begin(layer, found - states.begin(), fade);
        return;
    }
    if (!prepared || std::ranges::find(prepared->missedStates, name) != prepared->missedStates.end()) return;
    prepared->missedStates.emplace_back(name);
    EngineLog::Error(Format("The animator of '{0}' has no state '{1}'.", Owner().Name(), name), &Owner());
}

std::string_view Animator::State(int layer) const {
    auto isThere = layer >= 0 && static_cast<size_t>(layer) < layers.size();
    return isThere ? std::string_view(layers[layer].current.state->name) : std::string_view();
}

void Animator::Set(std::string_view parameter, float value) {
    Prepare();
    if (!prepared) return;
    if (auto place = prepared->Find(parameter); place < values.size()) values[place] = value;
}

float Animator::Get(std::string_view parameter) const {
    auto place = prepared ? prepared->Find(parameter) : values.size();
    return place < values.size() ? values[place] : 0;
}

void Animator::SetLayerWeight(int layer, float weight) {
    Prepare();
    if (layer >= 0 && static_cast<size_t>(layer) < layers.size())
        layers[layer].weight = std::clamp(weight, 0.0f, 1.0f);
}

float Animator::LayerWeight(int layer) const {
    return layer >= 0 && static_cast<size_t>(layer) < layers.size() ? layers[layer].weight : 0;
}

// Transitions between states

bool Animator::Allows(const Transition& transition, const Playing& playing) const {
    if (transition.triggerPlace && values[*transition.triggerPlace] == 0) return false;
    if (!playing.hasPassed && playing.at < *transition.after) return false;
    return std::ranges::all_of(transition.when, [&](const Condition& condition) {
        auto value = values[condition.place];
        return (!condition.is || value == *condition.is) && (!condition.above || value > *condition.above) &&
               (!condition.below || value < *condition.below);
    });
}

void Animator::FollowTransitions(size_t layer) {
    auto& rules = prepared->layers[layer];
    auto& current = layers[layer].current;
    auto follow = [&](const Transition& transition) {
        if (transition.state >= rules.states.size() || !Allows(transition, current)) return false;
        if (transition.triggerPlace) values[*transition.triggerPlace] = 0;
        Begin(layer, transition.state, transition.fade);
        return true;
    };
    for (auto& transition : current.state->next) {
        if (follow(transition)) return;
    }
    for (auto& transition : rules.fromAny) {
        auto isThere = current.state == rules.states.data() + transition.state;
        if ((!isThere || transition.triggerPlace) && follow(transition)) return;
    }
}

// Advancing the time of the states, and raising their events

template <class Visit>
void Animator::ForEachClip(const AnimationState& state, Visit visit) const {
    auto& clips = state.clips;
    if (clips.empty()) return;
    auto value = clips.size() > 1 ? values[state.blendPlace] : clips[0].at;
    auto next = std::ranges::upper_bound(clips, value, {}, &AnimationState::Clip::at);
    if (next == clips.begin()) return visit(clips.front(), 1.0f);
    if (next == clips.end()) return visit(clips.back(), 1.0f);
    auto before = std::prev(next);
    auto share = (value - before->at) / (next->at - before->at);
    if (share < 1) visit(*before, 1 - share);
    if (share > 0) visit(*next, share);
}

template <class Visit>
void Animator::ForEachPlaying(Layer& layer, Visit visit) {
    auto left = 1.0f;
    auto playing = &layer.current;
    for (auto before = layer.leaving.size();; playing = &layer.leaving[--before]) {
        auto share = before > 0 && playing->age < playing->fade ? playing->age / playing->fade : 1;
        visit(*playing, left * share);
        if (before == 0) return;
        left *= 1 - share;
    }
}

void Animator::Advance(Layer& layer, float seconds) {
    constexpr float MostRounds = 100;  // limit for the repetitions of a looping state in one frame
    layer.current.age += std::abs(seconds);
    for (auto& playing : layer.leaving) playing.age += std::abs(seconds);
    if (layer.current.age >= layer.current.fade) layer.leaving.clear();

    ForEachPlaying(layer, [&](Playing& playing, float share) {
        auto& state = *playing.state;
        if (!state.isLoop && playing.hasPassed) return;
        // Blend the clips' repetitions per second, not their lengths: otherwise a long clip for standing
        // would slow down the first steps of a walk.
        auto rounds = 0.0f;
        ForEachClip(state, [&](auto& clip, float part) {
            if (clip.motion->length > 0) rounds += part / clip.motion->length;
        });
        auto step = rounds > 0 ? std::clamp(seconds * state.speed * rounds, -MostRounds, MostRounds) : 1;
        if (step < 0) {  // only looping states can run backwards, and they raise no events then
            if (state.isLoop) playing.at += step - std::floor(playing.at + step);
            return;
        }
        auto from = playing.at, to = from + step;
        // States that are fading out raise no events: an interrupted punch must not hit.
        auto weight = &playing == &layer.current ? layer.weight * share : 0;
        while (state.isLoop && to >= 1) {
            Collect(state, from, 2, weight);
            playing.hasPassed = true;
            from = 0;
            to -= 1;
        }
        if (to >= 1) playing.hasPassed = true;
        Collect(state, from, to >= 1 ? 2 : to, weight);
        playing.at = std::min(to, 1.0f);
    });
}

/// Adds the state's events in a range of time to `due`. `from` and `to` are shares of the state's length;
/// `to` is excluded. An event whose time is later than the clip's end is raised at the end.
void Animator::Collect(const AnimationState& state, float from, float to, float weight) {
    if (weight <= 0) return;
    ForEachClip(state, [&](const AnimationState::Clip& clip, float share) {
        for (auto& event : clip.rules->events) {
            auto at = clip.motion->length > 0 ? std::clamp(event.at / clip.motion->length, 0.0f, 1.0f) : 0;
            if (clip.isBackwards) at = 1 - at;
            if (at >= from && at < to) due.push_back({&event, weight * share});
        }
    });
}

/// Calls the methods of the collected events. These may do anything, for example replace the plan: `keptPlan`
/// keeps the events of the old plan alive until all are raised.
void Animator::RaiseEvents() {
    if (due.empty()) return;
    static Value full = AnimationEvent(), text = std::string();  // static to reuse their memory
    auto keptPlan = prepared;
    for (auto& [event, weight] : due) {
        *static_cast<AnimationEvent*>(full.Data()) = {event->text, weight};
        *static_cast<std::string*>(text.Data()) = event->text;
        for (size_t i = 0; i < Owner().Components().size(); ++i) {
            auto component = Owner().Components()[i];
            RunLogged(
                [&] { component->CallByName(event->call, full) || component->CallByName(event->call, text); },
                "Error in what a clip calls: ");
        }
    }
    due.clear();
}

void Animator::OnFrame() {
    Prepare();
    auto seconds = World().Time().Delta() * speed;
    if (layers.empty() || (seconds == 0 && isPosed)) return;
    layers[0].weight = 1;
    for (size_t layer = 0; layer < layers.size(); ++layer) {
        FollowTransitions(layer);
        Advance(layers[layer], seconds);
    }
    if (IsSeen()) Pose();
    RaiseEvents();
}

// Posing the figure

/// Whether the camera may see the figure or its shadow. A rough test, which also returns true for some
/// figures just outside of the view.
bool Animator::IsSeen() const {
    constexpr float Reach = 4, WidestScreen = 2.4f;
    auto camera = Scenery::Exists() ? Scenery::Current().CurrentCamera() : nullptr;
    if (!camera) return true;
    auto seen = camera->Owner().Rotation().Inverse() * (Owner().Position() - camera->Owner().Position());
    auto half = camera->HalfView(WidestScreen);
    // Distance from the middle of the view to its corner, one metre ahead of the camera.
    auto corner = std::sqrt(half.x * half.x + half.y * half.y);
    auto aside = std::sqrt(seen.x * seen.x + seen.y * seen.y);
    return seen.z > -Reach && seen.z < camera->farthest + Reach &&
           aside < seen.z * corner + Reach * std::sqrt(1 + corner * corner);
}

void Animator::Pose() {
    struct Sample {
        const MotionClip* clip;
        float at, weight;
        const std::vector<float>* partWeights;
    };
    static std::vector<Sample> samples;  // static to reuse its memory
    static PartPoses poses;

    if (parts.empty()) FindParts();
    auto& motions = *prepared->motions;
    samples.clear();
    for (size_t i = layers.size(); i-- > 0;) {
        // Total weight of the layer's clips that are already in `samples`. The samples are mixed in reverse
        // order, so these clips partly hide those that are added after them.
        auto hidden = 0.0f;
        ForEachPlaying(layers[i], [&](const Playing& playing, float share) {
            ForEachClip(*playing.state, [&](const AnimationState::Clip& clip, float part) {
                auto weight = layers[i].weight * share * part;
                if (weight <= 0) return;
                auto own = hidden < 1 ? std::min(1.0f, weight / (1 - hidden)) : 0;
                samples.push_back({clip.motion, clip.isBackwards ? 1 - playing.at : playing.at, own,
                                   &prepared->layers[i].partWeights});
                hidden += weight;
            });
        });
    }
    poses = motions.rest;
    for (auto sample = samples.rbegin(); sample != samples.rend(); ++sample)
        motions.Mix(poses, *sample->clip, sample->at, sample->weight, *sample->partWeights);

    auto isPartGone = false;
    // Turn children before their parents. This is faster: a part that turns marks all parts below it as
    // moved, but stops at those that are marked already.
    for (size_t i = parts.size(); i-- > 0;) {
        if (!parts[i]) {
            isPartGone |= parts[i].Held() != nullptr;
            continue;
        }
        auto& turn = poses.turns[i];
        auto scale = 1 / std::sqrt(turn.x * turn.x + turn.y * turn.y + turn.z * turn.z + turn.w * turn.w);
        parts[i]->SetLocalRotation({turn.x * scale, turn.y * scale, turn.z * scale, turn.w * scale});
    }
    for (size_t i = 0; i < motions.moving.size(); ++i) {
        auto part = motions.moving[i];
        if (part < parts.size() && parts[part]) parts[part]->SetLocalPosition(poses.places[i]);
    }
    // Search for all parts in the next frame: a new object may have the name of the destroyed one.
    if (isPartGone) parts.clear();
    isPosed = true;
}

void Animator::FindParts() {
    auto& names = prepared->motions->parts;
    std::vector<Ref<SceneObject>> found(names.size());
    auto hasAny = false;
    auto look = [&](auto&& look, const SceneObject& object) -> void {
        for (auto child : object.Children()) {
            auto name = std::ranges::find(names, child->Name());
            if (name != names.end() && !found[name - names.begin()]) {
                found[name - names.begin()] = child;
                hasAny = true;
            }
            look(look, *child);
        }
    };
    look(look, Owner());
    // If no part was found, search again in the next frame: the model may not be loaded yet.
    if (hasAny) parts = std::move(found);
}

void RegisterAnimator(TypeRegistry& types) { AddComponent<Animator>(types, "Platform.Animator"); }

}  // namespace platform
