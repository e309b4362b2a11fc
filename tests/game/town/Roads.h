#pragma once

#include <vector>

#include "game/world/city/CityMap.h"

namespace Game {

/// Finds the shortest way along the city's lanes between two places near them.
class Roads {
public:
    /// The part of the last way that lies on roads. Before and after it, the way crosses yards.
    mutable size_t roadBegins = 0, roadEnds = 0;

    Roads();
    /// Within yards, the way is one that people can walk.
    std::vector<Vector3> FindWay(const Vector3& from, const Vector3& forward, const Vector3& to) const;

private:
    struct Node {
        Vector3 place, direction;
        std::vector<int> next;
    };
    std::vector<Node> nodes;
};

}  // namespace Game
