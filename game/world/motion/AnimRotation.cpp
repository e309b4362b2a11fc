#include "game/world/motion/AnimRotation.h"

namespace Game {

void AnimRotation::Describe(TypeBuilder<AnimRotation>& type) { type.Field<&AnimRotation::rotateSpeed>(); }

void AnimRotation::OnFrame() {
    Owner().SetLocalRotation(Owner().LocalRotation() * Quaternion::FromEuler(rotateSpeed));
}

void RegisterAnimRotation(TypeRegistry& types) { AddComponent<AnimRotation>(types, "Game.AnimRotation"); }

}  // namespace Game
