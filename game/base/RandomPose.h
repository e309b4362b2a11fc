#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/core/Random.h"

namespace Game {

/// A random point in a ball with the radius 1. The points are spread almost evenly.
inline Vector3 RandomPoint() {
    auto& chance = Random::Current();
    auto direction =
        Normalized({chance.Range(-1.0f, 1.0f), chance.Range(-1.0f, 1.0f), chance.Range(-1.0f, 1.0f)});
    return direction * std::cbrt(chance.Unit());
}

inline Quaternion RandomRotation() {
    auto& chance = Random::Current();
    return Quaternion::FromEuler(
        {chance.Range(0.0f, 360.0f), chance.Range(0.0f, 360.0f), chance.Range(0.0f, 360.0f)});
}

}  // namespace Game
