#include "game/world/spare/AnimationScale.h"

#include "platform/animation/Tween.h"
#include "platform/scene/World.h"

namespace Game {

void AnimationScale::Describe(TypeBuilder<AnimationScale>& type) {
    type.Field<&AnimationScale::scaleFactor>().Field<&AnimationScale::duration>();
}

void AnimationScale::OnStart() { from = Owner().LocalScale(); }

void AnimationScale::OnFrame() {
    Tween swing{.seconds = duration, .ease = Ease::InOut, .repeats = 0, .isBackAndForth = true};
    auto to = Vector3{1, 1, 1} * scaleFactor;
    Owner().SetLocalScale(from + (to - from) * swing.At(time));
    time += World().Time().Delta();
}

void RegisterAnimationScale(TypeRegistry& types) {
    AddComponent<AnimationScale>(types, "Game.AnimationScale");
}

}  // namespace Game
