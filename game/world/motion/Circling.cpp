#include "game/world/motion/Circling.h"

#include <cmath>
#include <numbers>

#include "platform/core/Random.h"
#include "platform/scene/World.h"

namespace Game {

void Circling::Describe(TypeBuilder<Circling>& type) {
    type.Field<&Circling::radius>().Field<&Circling::speed>().Field<&Circling::rise>();
}

void Circling::OnStart() {
    middle = Owner().LocalPosition();
    turn = Random::Current().Range(0.0f, 360.0f);
}

void Circling::OnFrame() {
    constexpr float Radian = 180 / std::numbers::pi_v<float>, Lean = -25;
    turn = std::fmod(turn + speed / radius * Radian * World().Time().Delta(), 360.0f);
    auto heading = Quaternion::AngleAxis(turn, {0, 1, 0});
    auto height = rise * std::sin(turn / Radian * 2);
    Owner().SetLocalPosition(middle + heading * Vector3{-radius, 0, 0} + Vector3{0, height, 0});
    Owner().SetLocalRotation(heading * Quaternion::AngleAxis(Lean, {0, 0, 1}));
}

void RegisterCircling(TypeRegistry& types) { AddComponent<Circling>(types, "Game.Circling"); }

}  // namespace Game
