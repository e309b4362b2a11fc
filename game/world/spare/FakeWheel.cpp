#include "game/world/spare/FakeWheel.h"

namespace Game {

void FakeWheel::Describe(TypeBuilder<FakeWheel>& type) { type.Field<&FakeWheel::referenceWheel>(); }

void FakeWheel::OnLateFrame() {
    if (!referenceWheel) return;
    auto place = Owner().Position();
    Owner().SetPosition({place.x, referenceWheel->Position().y, place.z});
    Owner().SetRotation(referenceWheel->Rotation());
}

void RegisterFakeWheel(TypeRegistry& types) { AddComponent<FakeWheel>(types, "Game.FakeWheel"); }

}  // namespace Game
