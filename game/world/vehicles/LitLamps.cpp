#include "game/world/vehicles/LitLamps.h"

#include <utility>

#include "platform/core/TypeSource.h"
#include "platform/render/MeshView.h"

namespace Game {

void LitLamps::Describe(TypeBuilder<LitLamps>& type) { type.Field<&LitLamps::paint>(); }

void LitLamps::OnEnable() {
    constexpr float Lit = 20;  // much brighter than the same lamps in full sunlight
    if (auto lamps = Lamps()) unlitGlow = std::exchange(lamps->glow, Lit);
}

void LitLamps::OnDisable() {
    if (auto lamps = Lamps()) lamps->glow = unlitGlow;
}

/// Null if the model has no such lamps. A scooter, for example, has none for driving backwards.
Material* LitLamps::Lamps() const {
    auto vehicle = Owner().FindUpward<MeshView>();
    return vehicle ? vehicle->OwnMaterial(paint) : nullptr;
}

void RegisterLitLamps(TypeRegistry& types) { AddComponent<LitLamps>(types, "Game.LitLamps"); }

}  // namespace Game
