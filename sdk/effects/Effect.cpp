#include "sdk/effects/Effect.h"

#include "platform/core/TypeRegistry.h"
#include "platform/scene/World.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/host/BehaviourWatcher.h"
#include "sdk/json/Exceptions.h"
#include "sdk/json/ReflectionUtility.h"

namespace Veltrane::Effects {

using Internal::EffectBehaviour;

void Effect::Describe(TypeBuilder<Effect>& type) {
    type.Field<&Effect::container>()
        .Field<&Effect::data>()
        .Field<&Effect::controlMode>()
        .Field<&Effect::targetObject>()
        .Field<&Effect::durationTime>()
        .Field<&Effect::reverseDurationTimeEqual>()
        .Field<&Effect::reverseDurationTime>()
        .Field<&Effect::playAutomatically>()
        .Field<&Effect::overrideDataTime>()
        .Field<&Effect::effectTag>()
        .Method("Play", &Effect::Play)
        .Method("PlayReverse", &Effect::PlayReverse)
        .Method("Restart", &Effect::Restart)
        .Method("Stop", &Effect::Stop)
        .Method("Pause", &Effect::Pause)
        .Method("Skip", &Effect::Skip)
        .Method("ResetEffect", &Effect::ResetEffect)
        .Method("CancelLoop", &Effect::CancelLoop)
        .Method("StopLoop", &Effect::CancelLoop)  // former name, which older scenes may use
        .Method("SetProgress", &Effect::SetProgress)
        .Method("SetDurationTime", &Effect::SetDurationTime);
}

// Settings, and finding an effect by its tag

void Effect::SetDurationTime(float seconds) {
    auto& shared = container ? container->data : data;
    (overrideDataTime ? durationTime : shared.durationTime) = seconds;
}

float Effect::ReverseDurationTime() const {
    if (overrideDataTime) return reverseDurationTimeEqual ? durationTime : reverseDurationTime;
    return Data().reverseDurationTimeEqual ? Data().durationTime : Data().reverseDurationTime;
}

float Effect::DeltaTime() const {
    auto& time = Clock::Current();
    return Data().ignoreTimeScale ? time.UnscaledDelta() : time.Delta();
}

Effect* Effect::GetEffectWithTag(const SceneObject& object, std::string_view tag) {
    for (auto effect : object.FindAll<Effect>()) {
        if (effect->effectTag == tag) return effect;
    }
    return nullptr;
}

// Creating the effectors and the behaviours

void Effect::Initialize() {
    if (isInitialized) return;
    isInitialized = true;
    if (controlMode == ControlMode::Independent) Watch();
    CreateEffectors();
    CreateBehaviours();
    if (controlMode == ControlMode::Independent && !behaviours.empty()) ProcessEffectors(behaviours.front());
}

void Effect::Watch() {
    auto watcher = ExecutingObject().Add<BehaviourWatcher>();
    objectDisabled = watcher->Disabled.Add(this, &Effect::OnObjectDisabled);
    objectEnabled = watcher->Enabled.Add(this, &Effect::OnObjectEnabled);
    objectDestroyed = watcher->Destroyed.Add(this, &Effect::StopRoutineOnHost);
}

void Effect::OnObjectDisabled() {
    if (!IsPlaying()) return;
    Pause();
    wasPaused = true;
}

void Effect::OnObjectEnabled() {
    if (std::exchange(wasPaused, false)) RunRoutine();
}

void Effect::CreateEffectors() {
    for (auto& record : Data().effectorData) CreateEffector(record);
}

void Effect::CreateEffector(const Internal::EffectorData& record) {
    using Internal::EffectorData;
    auto type = ReflectionUtility::GetType(record.instanceTypeClass);
    std::shared_ptr<EffectorData> values;
    if (type && type->IsAssignableTo(TypeOf<EffectorData>())) {
        auto made = type->Create();
        values = {made, static_cast<EffectorData*>(type->Cast(made.get(), TypeOf<EffectorData>()))};
        values->InitializeWithData(record);
    }
    if (!values || &values->InstanceType() == &TypeOf<Effector>()) {
        Log::Warning("Can't instantiate effector for data. The effector type is not supported.");
        return;
    }
    auto effector = dynamic_cast<Effector*>(ExecutingObject().Add(values->InstanceType()));
    effector->AssignData(std::move(values));
    effectors.emplace_back(effector);
}

/// An effect that the game's code plays (ControlMode::Independent) has the behaviours in its data. An effect
/// that a UI element plays when it shows or hides ignores them, and plays once from start to end.
void Effect::CreateBehaviours() {
    if (controlMode != ControlMode::Independent) {
        behaviours = {EffectBehaviour()};
        return;
    }
    for (auto& record : Data().behaviour) behaviours.push_back({record});
}

void Effect::ProcessEffectors(const EffectBehaviour& behaviour) {
    if (!behaviour.MovesEffectors()) return;
    try {
        for (auto& effector : effectors) {
            if (effector) {
                effector->Process(Data().mainEffectCurve, behaviour, controlMode != ControlMode::Independent);
            }
        }
    } catch (const std::exception& error) {
        if (Exceptions::ThrowsExceptions()) throw;
        Exceptions::Throw(error);
    }
}

// Starting, stopping and advancing the animation

bool Effect::AcceptsCommands() const {
    if (controlMode == ControlMode::Independent) return true;
    Log::Warning(
        "Can't execute Effect command for independent effects, because it's a transition effect instance");
    return false;
}

void Effect::Play() { Begin(EffectState::Forward); }
void Effect::PlayReverse() { Begin(EffectState::Reverse); }

void Effect::Begin(EffectState direction) {
    if (!AcceptsCommands()) return;
    Initialize();
    if (state == EffectState::Idle) {
        progress = 0;
        for (auto& behaviour : behaviours) behaviour.LoopCount = 0;
    } else if (state != direction) {
        // In both directions, `progress` grows from 0 to 1. Convert it, so that the effect turns round where
        // it is.
        progress = 1 - progress;
    }
    state = direction;
    triggerLoop = true;
    RunRoutine();
}

/// Passes a copy of `routine` to StartRoutine(), because `routine` may be replaced during this call: the
/// first step runs at once and may finish the effect, and a listener of PlayFinished may then start it again.
void Effect::RunRoutine() {
    if (routine.IsRunning()) return;
    // IsFinished() is also true if there is no routine yet, or if an exception has ended it.
    if (routine.IsFinished()) routine = Advance(*this);
    if (auto host = Core::GetService<Host::IBehaviourHostService>()) host->StartRoutine(Routine(routine));
}

Routine Effect::Advance(Effect& effect) {
    effect.ShowProgress();
    // If a listener of PlayFinished has restarted the effect, wait for the next frame. Otherwise an effect of
    // 0 seconds would finish and restart endlessly within one frame.
    if (effect.isRaisingFinished) co_yield NextFrame();
    while (effect.progress < 1 && effect.PlayTime() > 0) {
        effect.progress += effect.DeltaTime() / effect.PlayTime();
        effect.ShowProgress();
        co_yield NextFrame();
        if (effect.IsDestroyed()) co_return;
    }
    effect.Finish();
}

void Effect::Finish() {
    auto played = state;
    SetProgress(played == EffectState::Forward ? 1.0f : 0.0f);
    ResetPlayState();
    isRaisingFinished = true;
    auto& ended = played == EffectState::Forward ? PlayFinished : PlayReverseFinished;
    RunLogged([&] { ended.Raise(); }, "Error in who heard of an effect's end: ");
    isRaisingFinished = false;
}

void Effect::ResetPlayState() {
    progress = 0;
    routine = Routine();
    for (auto& behaviour : behaviours) behaviour.Reset();
    state = EffectState::Idle;
    wasPaused = false;
    triggerLoop = true;
}

void Effect::StopRoutineOnHost() { RoutineRunner::Stop(routine); }

void Effect::Stop() {
    if (!AcceptsCommands()) return;
    StopRoutineOnHost();
    ResetPlayState();
}

void Effect::Restart() {
    if (!AcceptsCommands()) return;
    auto direction = state;
    Stop();
    Begin(direction == EffectState::Reverse ? direction : EffectState::Forward);
}

void Effect::Pause() {
    if (!AcceptsCommands()) return;
    StopRoutineOnHost();
    wasPaused = false;  // so that OnObjectEnabled() doesn't continue the effect
}

void Effect::CancelLoop() {
    if (AcceptsCommands()) triggerLoop = false;
}

void Effect::Skip() {
    if (!AcceptsCommands()) return;
    Initialize();
    progress = 1;
    for (auto& behaviour : behaviours) {
        behaviour.Resolve(1);
        ProcessEffectors(behaviour);
    }
}

void Effect::ResetEffect() {
    if (!AcceptsCommands()) return;
    Initialize();
    progress = 0;
    for (auto& behaviour : behaviours) {
        behaviour.Resolve(0);
        if (!behaviour.MovesEffectors()) continue;
        for (auto& effector : effectors) {
            if (effector) effector->Reset();
        }
        ProcessEffectors(behaviour);
    }
}

/// Shows the effect at `t`, from 0 to 1. The timeline is divided into behaviours. If one has ended and the
/// next has begun since the last call, only the first of them moves the effectors: otherwise the next one
/// would overwrite the values at which the first one ends.
void Effect::SetProgress(float t) {
    Initialize();
    auto isProcessed = false;
    for (size_t i = 0; i < behaviours.size(); ++i) {
        auto& behaviour = behaviours[state == EffectState::Reverse ? behaviours.size() - 1 - i : i];
        behaviour.Resolve(t);
        if (!isProcessed && behaviour.ShouldProcess()) {
            isProcessed = true;
            ProcessEffectors(behaviour);
        }
        if (triggerLoop && behaviour.Data.behaviour == BehaviourType::Loop) ApplyLoop(behaviour);
    }
}

void Effect::ApplyLoop(EffectBehaviour& behaviour) {
    if (controlMode != ControlMode::Independent || progress < 1) return;
    auto passes = behaviour.Data.loopCount;
    if (passes != 0 && ++behaviour.LoopCount == passes) {
        // This was the last pass: `progress` stays at 1, so the effect ends. Finish() then calls this
        // function once more, which sets the count to 0.
        behaviour.LoopCount = -1;
    } else {
        progress = 0;
    }
}

void Effect::BeginTransition(bool takesPart) {
    if (controlMode != ControlMode::TransitionShow && controlMode != ControlMode::TransitionHide) return;
    for (auto& effector : effectors) {
        if (effector) effector->BeginTransition(takesPart);
    }
}

void Effect::OnStart() {
    Initialize();
    if (playAutomatically && controlMode == ControlMode::Independent) Play();
}

void Effect::OnDestroy() { StopRoutineOnHost(); }

void RegisterEffect(TypeRegistry& types) { AddComponent<Effect>(types, "Veltrane.Effects.Effect"); }

}  // namespace Veltrane::Effects
