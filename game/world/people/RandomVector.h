#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"

// Ranges that are set in scene files. The game draws random vectors from them.

namespace Game {

struct RandomVector2 {
    static void Describe(TypeBuilder<RandomVector2>& type);
    Vector2 minRange, maxRange{1, 1};
    Vector2 Range() const;
};

struct RandomVector3 {
    static void Describe(TypeBuilder<RandomVector3>& type);
    Vector3 minRange, maxRange{1, 1, 1};
    Vector3 Random() const;
};

struct RandomListVector3 {
    static void Describe(TypeBuilder<RandomListVector3>& type);
    std::vector<RandomVector3> randoms;
    bool CanUse() const { return !randoms.empty(); }
    Vector3 Random() const;  ///< a random vector from one of the ranges; zero if there are none
    Vector2 RandomVec2() const;
};

}  // namespace Game
