#include "game/shell/windows/VideoMultiplierAnimation.h"

#include "platform/core/Clock.h"

namespace Game {

void VideoMultiplierAnimationBase::Describe(TypeBuilder<VideoMultiplierAnimationBase>& type) {
    type.Method("PlayAnimation", &VideoMultiplierAnimationBase::PlayAnimation)
        .Method("StopAnimation", &VideoMultiplierAnimationBase::StopAnimation);
}

void VideoMultiplierZRotatingAnimation::Describe(TypeBuilder<VideoMultiplierZRotatingAnimation>& type) {
    type.Field<&VideoMultiplierZRotatingAnimation::animationCurve>()
        .Field<&VideoMultiplierZRotatingAnimation::duration>()
        .Field<&VideoMultiplierZRotatingAnimation::multiplierCurve>()
        .Field<&VideoMultiplierZRotatingAnimation::animationTarget>()
        .Field<&VideoMultiplierZRotatingAnimation::activateEffectsOnStop>()
        .Field<&VideoMultiplierZRotatingAnimation::disableEffectsOnStop>();
}

void VideoMultiplierZRotatingAnimation::StopAnimation() {
    isAnimating = false;
    for (auto& effect : activateEffectsOnStop) {
        if (effect) effect->Play();
    }
    for (auto& effect : disableEffectsOnStop) {
        if (!effect) continue;
        effect->Stop();
        effect->ResetEffect();
    }
}

void VideoMultiplierZRotatingAnimation::OnFrame() {
    if (!isAnimating) return;
    if (duration > 0) time += Clock::Current().Delta() / duration;
    if (animationTarget) animationTarget->SetLocalEuler({0, 0, animationCurve.At(time)});
}

void RegisterVideoMultiplierAnimation(TypeRegistry& types) {
    AddComponent<VideoMultiplierAnimationBase>(types, "Game.VideoMultiplierAnimationBase");
    AddComponent<VideoMultiplierZRotatingAnimation, VideoMultiplierAnimationBase>(
        types, "Game.VideoMultiplierZRotatingAnimation");
}

}  // namespace Game
