#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/animation/Curve.h"
#include "sdk/effects/Effect.h"

namespace Game {

/// Determines by how much a video multiplies the reward. This base class always returns 1.
class VideoMultiplierAnimationBase : public Component {
public:
    static void Describe(TypeBuilder<VideoMultiplierAnimationBase>& type);

    virtual void PlayAnimation() {}
    virtual void StopAnimation() {}
    virtual float GetMultiplierValue() const { return 1; }
};

/// A needle that swings over a gauge. Its angle determines the multiplier.
class VideoMultiplierZRotatingAnimation : public VideoMultiplierAnimationBase {
public:
    static void Describe(TypeBuilder<VideoMultiplierZRotatingAnimation>& type);

    Curve animationCurve;   ///< angle of the needle in degrees, as a function of time
    float duration = 2;     ///< seconds from time 0 to time 1 of animationCurve
    Curve multiplierCurve;  ///< multiplier, as a function of the needle's angle in degrees
    Ref<SceneObject> animationTarget;
    std::vector<Ref<Veltrane::Effects::Effect>> activateEffectsOnStop, disableEffectsOnStop;

    float time = 0;
    bool isAnimating = false;

    void PlayAnimation() override { isAnimating = true; }
    void StopAnimation() override;
    float GetMultiplierValue() const override { return multiplierCurve.At(animationCurve.At(time)); }

    void OnFrame() override;
};

}  // namespace Game
