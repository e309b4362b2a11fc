#include "sdk/ui/EffectGroup.h"

#include <algorithm>

#include "platform/core/EngineLog.h"
#include "platform/scene/SceneObject.h"
#include "sdk/log/Log.h"
#include "sdk/ui/IUIElement.h"

namespace Veltrane::Effects {
namespace {

// Seconds. A longer frame counts as this long, so that a slow frame can't skip a transition.
constexpr float LongestStep = 0.1f;

constexpr std::string_view EffectError = "Error in a transition's effect: ";

/// Logs the exception if the effect throws, so that the window is shown all the same.
void Apply(Effect& effect, float progress) {
    RunLogged([&] { effect.SetProgress(progress); }, EffectError);
}

/// The effects on the object and below it, without those of nested UI elements.
void CollectEffects(const SceneObject& object, std::vector<Effect*>& found) {
    auto here = object.FindAll<Effect>();
    found.insert(found.end(), here.begin(), here.end());
    for (auto child : object.Children()) {
        if (!child->Find<UI::IUIElement>()) CollectEffects(*child, found);
    }
}

}  // namespace

void EffectGroup::PlayShowTransition(std::function<void()> success, std::function<void()> fail) {
    StartTransition(EffectState::Forward, std::move(success), std::move(fail));
}

void EffectGroup::PlayHideTransition(std::function<void()> success, std::function<void()> fail) {
    StartTransition(EffectState::Reverse, std::move(success), std::move(fail));
}

void EffectGroup::CutOpposite(EffectState wanted) {
    if (direction == EffectState::Idle || direction == wanted) return;
    auto cut = std::exchange(failCallback, nullptr);
    successCallback = nullptr;
    // `progress` counts from 0 to 1 in both directions, so this continues from the current look.
    progress = 1 - progress;
    // The callback may stop the routine. StartTransition() then starts a new one.
    if (cut) cut();
}

void EffectGroup::PlayImmediately(EffectState wanted) {
    CutOpposite(wanted);
    RoutineRunner::Stop(routine);
    BeginDirection(wanted);
    Finalize(true);
}

void EffectGroup::StartTransition(EffectState wanted, std::function<void()> success,
                                  std::function<void()> fail) {
    if (direction == EffectState::Idle) progress = 0;
    CutOpposite(wanted);
    if (direction != wanted) BeginDirection(wanted);
    successCallback = std::move(success);
    failCallback = fail;
    if (routine.IsRunning()) return;  // the running routine continues in the new direction

    // `started` is a copy, because the first step may already end the transition and reset `routine`.
    auto started = routine = RunTransition();
    if (!IsRootMissing() && rootBehaviour.IsActive()) rootBehaviour.StartRoutine(started);
    if (started.IsRunning() || started.IsFinished()) return;
    AbandonTransition();
    if (fail) fail();
}

/// Prepares the effects for the transition `wanted`. Effects that don't take part in it are set to progress
/// 1, the look of a fully shown element.
void EffectGroup::BeginDirection(EffectState wanted) {
    direction = wanted;
    RecacheEffects();
    for (auto& effect : effects) {
        if (!effect) continue;
        RunLogged([&] { effect->BeginTransition(TakesPart(*effect)); }, EffectError);
        if (!TakesPart(*effect)) Apply(*effect, 1);
    }
}

Routine EffectGroup::RunTransition() {
    while (progress < 1) {
        auto length = direction == EffectState::Reverse ? HideTransitionTime : ShowTransitionTime;
        auto step = std::min(Clock::Current().UnscaledDelta(), LongestStep);
        progress = length > 0 ? progress + step / length : 1;
        auto shown = std::clamp(progress, 0.0f, 1.0f);
        ApplyToThoseThatTakePart(direction == EffectState::Reverse ? 1 - shown : shown);
        co_yield NextFrame();
    }
    Finalize(true);
}

void EffectGroup::Finalize(bool setProgress) {
    if (setProgress) {
        progress = 1;
        ApplyToThoseThatTakePart(direction == EffectState::Reverse ? 0.0f : 1.0f);
    }
    auto success = std::exchange(successCallback, nullptr);
    routine = Routine();
    ResetStatus();
    if (success) success();
}

void EffectGroup::StopTransition() {
    if (routine.IsRunning() && !IsRootMissing()) rootBehaviour.StopRoutine(routine);
    Finalize(false);
}

void EffectGroup::AbandonTransition() {
    RoutineRunner::Stop(routine);
    routine = Routine();
    ResetStatus();
}

void EffectGroup::ResetStatus() {
    direction = EffectState::Idle;
    successCallback = nullptr;
    failCallback = nullptr;
}

bool EffectGroup::IsRootMissing() const {
    if (!rootBehaviour.IsDestroyed()) return false;
    Log::Warning(
        "The target component of an effect group is missing. It was destroyed outside of the normal "
        "lifetime of its effects.");
    return true;
}

void EffectGroup::RecacheEffects() {
    if (rootBehaviour.IsDestroyed()) return;
    std::vector<Effect*> found;
    CollectEffects(rootBehaviour.Owner(), found);
    for (auto effect : found) {
        if (effect->controlMode == ControlMode::Independent) continue;
        auto isKnown =
            std::any_of(effects.begin(), effects.end(), [&](auto& known) { return known.Get() == effect; });
        if (isKnown) break;  // new effects that come after a known one are never played
        effects.emplace_back(effect);
        RunLogged([&] { effect->Initialize(); }, EffectError);
    }
}

void EffectGroup::ApplyToThoseThatTakePart(float value) {
    for (auto& effect : effects) {
        if (effect && TakesPart(*effect)) Apply(*effect, value);
    }
}

bool EffectGroup::TakesPart(const Effect& effect) const {
    if (direction == EffectState::Idle) return false;
    auto mode = effect.controlMode;
    return mode == ControlMode::Transition ||
           mode == (direction == EffectState::Forward ? ControlMode::TransitionShow
                                                      : ControlMode::TransitionHide);
}

}  // namespace Veltrane::Effects
