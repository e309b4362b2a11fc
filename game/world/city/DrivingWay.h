#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "game/world/city/CityMap.h"

namespace platform {
class WalkMap;
}

namespace Game {

/// The roads, for a driver who looks for his way. He may turn round, so lanes lead him both ways.
class DrivingWays {
public:
    static constexpr float TurningRound = 80;  ///< metres that one could drive meanwhile

    explicit DrivingWays(const std::vector<CityLane>& lanes);

    /// The corners of the shortest way, the goal last. From a yard and into one it leads through the gate, as
    /// `ground` tells; without that as the crow flies. Where the goal is nearer than the roads, as on a
    /// building site, it doesn't use them. Who heads somewhere on a road turns round only where that is worth
    /// it.
    std::vector<Vector3> Find(const Vector3& from, const Vector3& to, const WalkMap* ground,
                              const Vector3& heading = {});

private:
    /// From a place beside the roads to them.
    struct Access {
        std::vector<Vector3> corners;  ///< the last one on the road
        float metres = 0;
    };
    struct Link {
        size_t to;
        float metres;
    };
    static constexpr float Never = std::numeric_limits<float>::infinity();

    Access FindAccess(const Vector3& place, const WalkMap* ground) const;
    std::vector<float> Around(const Vector3& place) const;

    std::vector<Vector3> points;
    std::vector<std::vector<Link>> links;

    /// Of the last goal, which mostly stays while he drives.
    Access knownEnd;
    std::optional<Vector3> knownGoal;
    const WalkMap* knownGround = nullptr;
};

}  // namespace Game
