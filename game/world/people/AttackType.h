#pragma once

#include <cstdint>

#include "game/base/Namespaces.h"
#include "platform/core/TypeOf.h"

namespace Game {

enum class AttackType : uint8_t { Minigun, Rockets, Exploded, Gun, Car, Plane, MMA, CarExploded };
void DescribeType(TypeBuilder<AttackType>& type);

}  // namespace Game
