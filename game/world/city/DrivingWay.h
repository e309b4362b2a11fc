#pragma once

#include <optional>
#include <vector>

#include "game/world/city/CityMap.h"
#include "game/world/city/DriveGround.h"

namespace Game {

/// Finds ways for a car that the player drives, along roads and off them. He may drive against the traffic,
/// so lanes can be used both ways.
class DrivingWays {
public:
    static constexpr float TurningRound = 80;  ///< cost of turning round, in metres of driving

    explicit DrivingWays(const std::vector<CityLane>& lanes);

    /// Returns the corners of the shortest way; the last one is the goal. Off the roads, the way follows
    /// `ground`, for example through the gate of a yard. If `ground` is null, the way leads straight to the
    /// next road. If the goal is nearer than any road, for example on the same building site, the way uses no
    /// road. `heading` is the direction that the car faces. A way that starts behind the car is chosen only
    /// if the way ahead is longer by more than `turningRound` metres.
    std::vector<Vector3> Find(const Vector3& from, const Vector3& to, const DriveGround* ground,
                              const Vector3& heading = {}, float turningRound = TurningRound);
    /// Whether the last way began off the roads, and `ground` led from there to a road.
    bool BeganOffRoads() const { return !start.ways.IsEmpty(); }

private:
    static constexpr float Never = WaysAround::Never;

    /// The start or the goal, with its distances to the points of the roads.
    struct End {
        std::vector<float> metres;  ///< to each point of the roads; infinite if it is too far away
        WaysAround ways;            ///< ways off the roads; empty if the place is on a road
    };
    struct Link {
        size_t to;
        float metres;
    };

    /// Fills `end` with the distances from `place` to the points of the roads.
    void Reach(End& end, const Vector3& place, const DriveGround* ground, const Vector3& heading) const;
    /// The road points of the shortest way, in driving order. Empty when every way that uses roads is longer
    /// than `limit` metres. Changes the distances in `start`.
    std::vector<size_t> FindRoads(const Vector3& from, const Vector3& heading, float turningRound,
                                  float limit);
    // Both give the corners of a way, without the goal.
    std::vector<Vector3> WayOffRoads(const Vector3& from, const Vector3& to) const;
    std::vector<Vector3> WayAlong(const std::vector<size_t>& roads) const;

    std::vector<Vector3> points;           ///< the points of all lanes
    std::vector<std::vector<Link>> links;  ///< for each of the `points`, the links that start there

    End start, goal;
    std::optional<Vector3> knownGoal;  ///< place for which `goal` was computed, to reuse it
    const DriveGround* knownGround = nullptr;
};

}  // namespace Game
