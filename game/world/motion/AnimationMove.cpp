#include "game/world/motion/AnimationMove.h"

#include "platform/animation/Tween.h"
#include "platform/scene/World.h"

namespace Game {

void AnimationMove::Describe(TypeBuilder<AnimationMove>& type) {
    type.Field<&AnimationMove::moveOffset>().Field<&AnimationMove::duration>();
}

void AnimationMove::OnStart() { from = Owner().Position(); }

void AnimationMove::OnFrame() {
    Tween swing{.seconds = duration, .ease = Ease::InOut, .repeats = 0, .isBackAndForth = true};
    Owner().SetPosition(from + moveOffset * swing.At(time));
    time += World().Time().Delta();
}

void RegisterAnimationMove(TypeRegistry& types) { AddComponent<AnimationMove>(types, "Game.AnimationMove"); }

}  // namespace Game
