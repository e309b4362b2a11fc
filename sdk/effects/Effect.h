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

/// Component that plays an animation described by EffectData. The animation consists of effectors, for
/// example a fade or a shake, which work on the same object. Its progress runs from 0 to 1 and is divided
/// into behaviours: each moves all effectors forward or backward, waits, or starts the effect again.
///
///     auto shake = Effect::GetEffectWithTag(camera, "hit");
///     shake->PlayFinished.Add([] { ... });
///     shake->Play();
///
/// An effect whose controlMode isn't Independent is a transition: the EffectGroup of the UI element that
/// contains the effect plays it when the element shows or hides. Play(), Stop() and the other commands then
/// only log a warning.
class Effect : public Component {
public:
    static void Describe(TypeBuilder<Effect>& type);
    ~Effect() override { RoutineRunner::Stop(routine); }

    // Settings, stored in the scene
    std::shared_ptr<Internal::EffectDataContainer> container;  ///< unless null, replaces `data`
    EffectData data;
    ControlMode controlMode = ControlMode::Independent;
    Ref<SceneObject> targetObject;         ///< the animated object; if null, the effect's own object
    float durationTime = 1;                ///< seconds; with 0, Play() jumps to the end
    bool reverseDurationTimeEqual = true;  ///< if true, PlayReverse() also lasts durationTime
    float reverseDurationTime = 1;         ///< seconds; used if reverseDurationTimeEqual is false
    bool playAutomatically = false;
    bool overrideDataTime = true;  ///< if true, the durations above are used instead of those in the data
    std::string effectTag;

    Signal<> PlayFinished;
    Signal<> PlayReverseFinished;

    void Play();         ///< plays forward; if it is playing backward, turns round where it is
    void PlayReverse();  ///< plays backward; if it is playing forward, turns round where it is
    void Restart();      ///< starts over in the same direction; playing backward, it begins at the end
    void Stop();         ///< ends without PlayFinished; the object keeps its current look
    void Pause();        ///< interrupts the animation; Play() or PlayReverse() continues it
    void Skip();         ///< shows the effect's end; if it is playing, it finishes in the next frame
    void ResetEffect();  ///< shows the effect's start; if it is playing, it starts over
    void CancelLoop();   ///< loops end after the current pass
    [[deprecated("This method has been renamed. Use CancelLoop() instead")]] void StopLoop() { CancelLoop(); }

    /// Shows the effect at the point t: 0 is its start, 1 its end. Works in every controlMode.
    void SetProgress(float t);

    bool IsPlaying() const { return routine.IsRunning(); }
    EffectState State() const { return state; }
    /// Grows from 0 to 1 while the effect plays, also when it plays backward. 0 when it has ended.
    float Progress() const { return progress; }
    float DurationTime() const { return overrideDataTime ? durationTime : Data().durationTime; }
    /// Without overrideDataTime, this changes the data, also for other effects that share the container.
    void SetDurationTime(float seconds);
    float ReverseDurationTime() const;
    float DeltaTime() const;  ///< seconds since the last frame; real time if Data().ignoreTimeScale is set
    const EffectData& Data() const { return container ? container->data : data; }
    SceneObject& ExecutingObject() const { return targetObject ? *targetObject : Owner(); }

    template <class T>
    T* GetEffector();  ///< the first effector of exactly this class, or null
    /// The object's first effect with this effectTag, or null.
    static Effect* GetEffectWithTag(const SceneObject& object, std::string_view tag);

    // Called by EffectGroup
    void Initialize();
    /// Called when a show or hide transition begins. `takesPart` is false if the effect only belongs to the
    /// opposite transition.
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
    bool isInitialized = false, wasPaused = false;  ///< wasPaused: paused because the object was disabled
    bool triggerLoop = true;                        ///< false after CancelLoop()
    bool isRaisingFinished = false;                 ///< PlayFinished or PlayReverseFinished is being raised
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
