#include "game/world/props/AnimationScale.h"

#include "platform/animation/Tween.h"

namespace Game {

void AnimationScale::Describe(TypeBuilder<AnimationScale>& type) {
    type.Field<&AnimationScale::scaleFactor>().Field<&AnimationScale::duration>();
}

void AnimationScale::OnStart() {
    Tween swing{.seconds = duration, .ease = Ease::InOut, .repeats = 0, .isBackAndForth = true};
    StartRoutine(RunTween(swing, [this, from = Owner().LocalScale()](float share) {
        auto to = Vector3{1, 1, 1} * scaleFactor;
        Owner().SetLocalScale(from + (to - from) * share);
    }));
}

void RegisterAnimationScale(TypeRegistry& types) {
    AddComponent<AnimationScale>(types, "Game.AnimationScale");
}

}  // namespace Game
