#include "game/demolition/spare/SpareHelpers.h"

#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {

void FakeWheel2::OnFrame() {
    constexpr float Around = 2.0734513f;  // metres; the circumference for a radius of 0.33 m
    auto seconds = World().Time().Delta();
    if (seconds <= 0) return;
    auto place = Owner().Position();
    auto way = place - std::exchange(lastPos, place);
    way.y = 0;
    velocity = way.Length() / seconds;
    if (velocity <= 0) return;
    v = velocity * seconds * 360 / Around;
    if (v > 360) v -= 360;
    Owner().SetLocalRotation(Owner().LocalRotation() * Quaternion::AngleAxis(v, {1, 0, 0}));
}

void RegisterDemolitionSpareHelpers(TypeRegistry& types) {
    AddComponent<FakeWheel2>(types, "Game.FakeWheel2");
    AddComponent<ConstructionCompacterController>(types, "Game.ConstructionCompacterController");
}

}  // namespace Game
