#include "game/world/props/AnimationMove.h"

#include "platform/animation/Tween.h"

namespace Game {

void AnimationMove::Describe(TypeBuilder<AnimationMove>& type) {
    type.Field<&AnimationMove::moveOffset>().Field<&AnimationMove::duration>();
}

void AnimationMove::OnStart() {
    Tween swing{.seconds = duration, .ease = Ease::InOut, .repeats = 0, .isBackAndForth = true};
    StartRoutine(RunTween(swing, [this, from = Owner().Position()](float share) {
        Owner().SetPosition(from + moveOffset * share);
    }));
}

void RegisterAnimationMove(TypeRegistry& types) { AddComponent<AnimationMove>(types, "Game.AnimationMove"); }

}  // namespace Game
