#pragma once

#include <functional>
#include <vector>

#include "platform/core/Routine.h"
#include "sdk/effects/Effect.h"

namespace Veltrane::Effects {

/// Plays the show and hide transitions of one UI element. It controls the transition effects on the element
/// and below it, except those that belong to another UI element further down.
class EffectGroup {
public:
    explicit EffectGroup(Component& rootBehaviour) : rootBehaviour(rootBehaviour) {}

    float ShowTransitionTime = 0;  ///< seconds
    float HideTransitionTime = 0;

    /// Starts the show transition. If the hide transition is running, calls the `fail` of that transition and
    /// continues from the point that it had reached.
    void PlayShowTransition(std::function<void()> success, std::function<void()> fail);
    void PlayHideTransition(std::function<void()> success, std::function<void()> fail);
    void PlayImmediateShowTransition() { PlayImmediately(EffectState::Forward); }
    void PlayImmediateHideTransition() { PlayImmediately(EffectState::Reverse); }

    /// Ends the transition at its current point and calls `success`.
    void StopTransition();
    /// Ends the transition at its current point without a callback, for an element that is being removed.
    void AbandonTransition();

private:
    void StartTransition(EffectState direction, std::function<void()> success, std::function<void()> fail);
    void CutOpposite(EffectState wanted);
    void PlayImmediately(EffectState direction);
    Routine RunTransition();
    void Finalize(bool setProgress);
    void ResetStatus();
    void RecacheEffects();
    void BeginDirection(EffectState wanted);
    void ApplyToThoseThatTakePart(float progress);
    bool TakesPart(const Effect& effect) const;
    bool IsRootMissing() const;

    Component& rootBehaviour;  ///< the component that owns this group; a Ref would keep it in memory forever
    std::vector<Ref<Effect>> effects;
    EffectState direction = EffectState::Idle;
    float progress = 0;
    std::function<void()> successCallback, failCallback;
    Routine routine;
};

}  // namespace Veltrane::Effects
