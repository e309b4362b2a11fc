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
    /// `ground` tells, and to whatever road is on the way; without that as the crow flies. Where the goal is
    /// nearer than the roads, as on a building site, it doesn't use them. Who heads somewhere turns round
    /// only where that is worth it.
    std::vector<Vector3> Find(const Vector3& from, const Vector3& to, const WalkMap* ground,
                              const Vector3& heading = {});

private:
    /// From a place beside the roads to one of them.
    struct Access {
        std::vector<Vector3> corners;  ///< the last one on the road
        float metres = 0;
        float cost = 0;  ///< in metres, too; more where no car fits through
    };
    /// How far the points are from a place: Never for those that it has no access to.
    struct Distances {
        std::vector<float> metres;
        std::vector<size_t> by;  ///< the access
    };
    struct Link {
        size_t to;
        float metres;
    };
    static constexpr float Never = std::numeric_limits<float>::infinity();

    std::vector<Access> FindAccesses(const Vector3& place, const WalkMap* ground) const;
    Distances Through(const Vector3& place, const std::vector<Access>& accesses) const;

    std::vector<Vector3> points;
    std::vector<std::vector<Link>> links;

    /// Of the last goal, which mostly stays while he drives.
    std::vector<Access> knownEnds;
    Distances knownLeft;
    std::optional<Vector3> knownGoal;
    const WalkMap* knownGround = nullptr;
};

}  // namespace Game
