#pragma once

#include <functional>
#include <vector>

#include "platform/core/Routine.h"
#include "sdk/effects/Effect.h"

namespace Veltrane::Effects {

/// Plays the show and hide transitions of one UI element: drives the transition effects on the element and
/// below it, but for those that belong to a UI element further down.
class EffectGroup {
public:
    explicit EffectGroup(Component& rootBehaviour) : rootBehaviour(rootBehaviour) {}

    float ShowTransitionTime = 0;  ///< seconds
    float HideTransitionTime = 0;

    /// A transition cut short by the opposite one calls `fail`, and the new one goes on from where it was.
    void PlayShowTransition(std::function<void()> success, std::function<void()> fail);
    void PlayHideTransition(std::function<void()> success, std::function<void()> fail);
    void PlayImmediateShowTransition() { PlayImmediately(EffectState::Forward); }
    void PlayImmediateHideTransition() { PlayImmediately(EffectState::Reverse); }

    /// Ends where it is, and reports success.
    void StopTransition();
    /// Ends where it is, and reports nothing: for an element that is going away.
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

    Component& rootBehaviour;  ///< owns the group, so a Ref would keep both for ever
    std::vector<Ref<Effect>> effects;
    EffectState direction = EffectState::Idle;
    float progress = 0;
    std::function<void()> successCallback, failCallback;
    Routine routine;
};

}  // namespace Veltrane::Effects
