#include "game/world/people/AimRig.h"

#include "game/base/Smoothing.h"
#include "game/world/people/Extensions.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Ragdoll.h"
#include "platform/scene/World.h"

namespace Game {

void AimRig::Describe(TypeBuilder<AimRig>& type) { type.Field<&AimRig::bone>(); }

void AimRig::OnLateFrame() {
    constexpr float Quickness = 12;
    shown = Mix(shown, weight * pitch, Quickness * World().Time().Delta());
    // Don't bend a fallen body, or it would spin.
    if (auto limbs = Find<Ragdoll>(); limbs && limbs->IsFallen()) shown = 0;
    if (std::abs(shown) < 0.05f) return;
    if (!bent) bent = Extensions::FindChildRecursively(Owner(), bone);
    if (bent) {
        auto aside = Owner().Rotation() * Vector3{1, 0, 0};
        bent->SetRotation(Quaternion::AngleAxis(shown, aside) * bent->Rotation());
    }
}

void RegisterAimRig(TypeRegistry& types) { AddComponent<AimRig>(types, "Game.AimRig"); }

}  // namespace Game
