#pragma once

#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"
#include "sdk/effects/Effector.h"

namespace Veltrane {
class BehaviourWatcher;
}

namespace Veltrane::Effects {

using Internal::EffectState;

/// Plays an animation that its author set up as data. Its time runs from 0 to 1 and is cut into behaviours,
/// each of which moves all effectors (see EffectorData) forward or backward, waits, or begins anew.
///
///     auto shake = Effect::GetEffectWithTag(camera, "hit");
///     shake->PlayFinished.Add([] { ... });
///     shake->Play();
///
/// In a mode other than Independent it belongs to the UI element around it, whose EffectGroup drives it;
/// commands are refused then.
class Effect : public Component {
public:
    static void Describe(TypeBuilder<Effect>& type);
    ~Effect() override { RoutineRunner::Stop(routine); }

    // Authored
    std::shared_ptr<Internal::EffectDataContainer> container;  ///< wins over the own data
    EffectData data;
    ControlMode controlMode = ControlMode::Independent;
    Ref<SceneObject> targetObject;  ///< what it animates; none: its own object
    float durationTime = 1;         ///< seconds; 0 ends a play at once
    bool reverseDurationTimeEqual = true;
    float reverseDurationTime = 1;
    bool playAutomatically = false;
    bool overrideDataTime = true;  ///< its own times count, not those of the data
    std::string effectTag;

    Signal<> PlayFinished;
    Signal<> PlayReverseFinished;

    void Play();         ///< goes on from the same point when it plays backward
    void PlayReverse();  ///< and the other way round
    void Restart();      ///< in the direction it has
    void Stop();         ///< everything stays as it looks
    void Pause();        ///< until the next Play() or PlayReverse()
    void Skip();         ///< to the end
    void ResetEffect();  ///< to the start
    void CancelLoop();   ///< this pass is the last one
    [[deprecated("This method has been renamed. Use CancelLoop() instead")]] void StopLoop() { CancelLoop(); }

    void SetProgress(float t);  ///< shows it as it is at a point of its time, whatever plays

    bool IsPlaying() const { return routine.IsRunning(); }
    EffectState State() const { return state; }
    float Progress() const { return progress; }  ///< of the play, from 0 to 1 in either direction
    float DurationTime() const { return overrideDataTime ? durationTime : Data().durationTime; }
    void SetDurationTime(float seconds);
    float ReverseDurationTime() const;
    float DeltaTime() const;  ///< seconds that this frame is for it
    const EffectData& Data() const { return container ? container->data : data; }
    SceneObject& ExecutingObject() const { return targetObject ? *targetObject : Owner(); }

    template <class T>
    T* GetEffector();  ///< the first that is a T and nothing derived from it
    static Effect* GetEffectWithTag(const SceneObject& object, std::string_view tag);

    // For the effect group
    void Initialize();
    void BeginTransition(bool takesPart);

    void OnStart() override;
    void OnDestroy() override;

private:
    bool AcceptsCommands() const;
    void Begin(EffectState direction);
    void RunRoutine();
    void StopRoutineOnHost();
    static Routine Advance(Effect& effect);
    void ShowProgress() { SetProgress(state == EffectState::Reverse ? 1 - progress : progress); }
    float PlayTime() const { return state == EffectState::Reverse ? ReverseDurationTime() : DurationTime(); }
    void Finish();
    void ResetPlayState();
    void ApplyLoop(Internal::EffectBehaviour& behaviour);

    void Watch();
    void OnObjectDisabled();
    void OnObjectEnabled();
    void CreateEffectors();
    void CreateEffector(const Internal::EffectorData& record);
    void CreateBehaviours();
    void ProcessEffectors(const Internal::EffectBehaviour& behaviour);

    std::vector<Ref<Effector>> effectors;
    std::vector<Internal::EffectBehaviour> behaviours;
    Routine routine;
    float progress = 0;
    EffectState state = EffectState::Idle;
    bool isInitialized = false, wasPaused = false;
    bool triggerLoop = true;
    bool isTellingOfEnd = false;
    ScopedConnection objectDisabled, objectEnabled, objectDestroyed;
};

template <class T>
T* Effect::GetEffector() {
    Initialize();
    for (auto& effector : effectors) {
        if (effector && typeid(*effector) == typeid(T)) return static_cast<T*>(effector.Get());
    }
    return nullptr;
}

}  // namespace Veltrane::Effects
