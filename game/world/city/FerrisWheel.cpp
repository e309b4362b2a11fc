#include "game/world/city/FerrisWheel.h"

#include <cmath>

#include "platform/scene/World.h"

namespace Game {

void FerrisWheel::Hang(SceneObject& cabin) {
    cabins.push_back({&cabin, cabin.LocalPosition() - Owner().LocalPosition()});
}

void FerrisWheel::OnFrame() {
    constexpr float Speed = 5;  // degrees a second
    turn = std::fmod(turn + Speed * World().Time().Delta(), 360.0f);
    auto axle = rest * Vector3{0, 0, 1};
    auto turned = Quaternion::AngleAxis(turn, axle);
    Owner().SetLocalRotation(turned * rest);
    for (auto& cabin : cabins) {
        if (cabin.object) cabin.object->SetLocalPosition(Owner().LocalPosition() + turned * cabin.place);
    }
}

void RegisterFerrisWheel(TypeRegistry& types) { AddComponent<FerrisWheel>(types, "Game.FerrisWheel"); }

}  // namespace Game
