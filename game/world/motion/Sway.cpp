#include "game/world/motion/Sway.h"

#include <cmath>
#include <numbers>

#include "platform/scene/World.h"

namespace Game {

void Sway::Describe(TypeBuilder<Sway>& type) {
    type.Field<&Sway::lean>().Field<&Sway::rise>().Field<&Sway::seconds>();
}

void Sway::OnStart() {
    place = Owner().LocalPosition();
    rotation = Owner().LocalRotation();
}

void Sway::OnFrame() {
    // The phase depends on the place, so that a wave reaches one boat after the other.
    auto waves = World().Time().Time() / seconds + (place.x + place.z) * 0.07f;
    auto phase = static_cast<float>(waves - std::floor(waves)) * 2 * std::numbers::pi_v<float>;
    Owner().SetLocalPosition(place + Vector3{0, rise * std::sin(phase * 2), 0});
    Owner().SetLocalRotation(
        rotation * Quaternion::FromEuler({lean * 0.4f * std::cos(phase), 0, lean * std::sin(phase)}));
}

void RegisterSway(TypeRegistry& types) { AddComponent<Sway>(types, "Game.Sway"); }

}  // namespace Game
