#include "game/world/spare/ClampSpeed.h"

#include <algorithm>

#include "platform/physics/Body.h"

namespace Game {

void ClampSpeed::Describe(TypeBuilder<ClampSpeed>& type) {
    type.Field<&ClampSpeed::rigidbody>().Field<&ClampSpeed::maxVelocityKMH>();
}

void ClampSpeed::OnFrame() {
    constexpr float ToKmh = 3.6f;
    if (!rigidbody) rigidbody = Find<Body>();
    if (!rigidbody) return;
    auto velocity = rigidbody->Velocity();
    auto speed = velocity.Length() * ToKmh;
    mgn = std::min(speed, maxVelocityKMH);
    if (mgn < speed) rigidbody->SetVelocity(Normalized(velocity) * (mgn / ToKmh));
}

void RegisterClampSpeed(TypeRegistry& types) { AddComponent<ClampSpeed>(types, "Game.ClampSpeed"); }

}  // namespace Game
