#include "game/world/motion/FerrisWheel.h"

#include <cmath>

#include "platform/scene/World.h"

namespace Game {

void FerrisWheel::OnFrame() {
    constexpr float Speed = 5;  // degrees a second
    constexpr Vector3 Axle{0, 0, 1};
    turn = std::fmod(turn + Speed * World().Time().Delta(), 360.0f);
    Owner().SetLocalRotation(rest * Quaternion::AngleAxis(turn, Axle));
    for (auto cabin : Owner().Children()) cabin->SetLocalRotation(Quaternion::AngleAxis(-turn, Axle));
}

void RegisterFerrisWheel(TypeRegistry& types) { AddComponent<FerrisWheel>(types, "Game.FerrisWheel"); }

}  // namespace Game
