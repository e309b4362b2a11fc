#pragma once

#include <optional>
#include <vector>

#include "game/world/city/CityMap.h"
#include "game/world/city/DriveGround.h"

namespace Game {

/// The roads, for a driver who looks for his way. He may turn round, so lanes lead him both ways.
class DrivingWays {
public:
    static constexpr float TurningRound = 80;  ///< metres that one could drive meanwhile

    explicit DrivingWays(const std::vector<CityLane>& lanes);

    /// The corners of the shortest way, the goal last. From a yard and into one it leads through the gate, as
    /// `ground` tells, and to whatever road is on the way; without that as the crow flies. Where the goal is
    /// nearer than the roads, as on a building site, it doesn't use them. Who heads somewhere turns round
    /// only where that is worth it: where the way ahead is longer by more than `turningRound` metres.
    std::vector<Vector3> Find(const Vector3& from, const Vector3& to, const DriveGround* ground,
                              const Vector3& heading = {}, float turningRound = TurningRound);

private:
    static constexpr float Never = WaysAround::Never;

    /// A place and the roads' points around it.
    struct End {
        std::vector<float> metres;  ///< to each of them, or Never
        WaysAround ways;            ///< off the roads
    };
    struct Link {
        size_t to;
        float metres;
    };

    void Reach(End& end, const Vector3& place, const DriveGround* ground, const Vector3& heading) const;
    /// The road points of the shortest way, in driving order. Empty when every way that uses roads is longer
    /// than `limit` metres. Changes the distances in `start`.
    std::vector<size_t> FindRoads(const Vector3& from, const Vector3& heading, float turningRound,
                                  float limit);
    // The corners of a way, without its end
    std::vector<Vector3> WayOffRoads(const Vector3& from, const Vector3& to) const;
    std::vector<Vector3> WayAlong(const std::vector<size_t>& roads) const;

    std::vector<Vector3> points;
    std::vector<std::vector<Link>> links;

    End start, goal;  ///< the goal mostly stays while he drives
    std::optional<Vector3> knownGoal;
    const DriveGround* knownGround = nullptr;
};

}  // namespace Game
