#pragma once

#include <algorithm>
#include <cmath>

#include "game/base/Namespaces.h"
#include "platform/core/Clock.h"
#include "platform/physics/Wheel.h"

namespace Game {

/// Slows a vehicle down by `slowing`, in m/s², whatever it weighs. Call in each physics step in which the
/// driver presses no pedal. With the engine's brake alone, the vehicle would roll on for half a street.
inline void RollOut(Body& body, const Quaternion& rotation, float slowing) {
    constexpr float Still = 0.05f;  // m/s; a slower vehicle is left as it is
    auto ahead = rotation * Vector3{0, 0, 1};
    auto speed = Dot(body.Velocity(), ahead), most = slowing * Clock::FixedStep();
    auto isGrounded = std::ranges::any_of(body.Wheels(), [](auto wheel) { return wheel->IsGrounded(); });
    if (isGrounded && std::abs(speed) > Still)
        body.SetVelocity(body.Velocity() - ahead * std::clamp(speed, -most, most));
}

}  // namespace Game
