#pragma once

#include <vector>

#include "game/world/city/CityMap.h"

namespace Game {

/// The shortest way along the city's lanes, from near one place to near another.
class Roads {
public:
    mutable size_t roadBegins = 0, roadEnds = 0;  ///< on the last way found; before and after it are yards

    Roads();
    /// Leaves and reaches yards as one can walk there.
    std::vector<Vector3> FindWay(const Vector3& from, const Vector3& forward, const Vector3& to) const;

private:
    struct Node {
        Vector3 place, direction;
        std::vector<int> next;
    };
    std::vector<Node> nodes;
};

}  // namespace Game
