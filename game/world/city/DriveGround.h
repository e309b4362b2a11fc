#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <memory>
#include <span>
#include <vector>

#include "game/base/Namespaces.h"
#include "game/base/Static.h"
#include "platform/core/Math.h"

namespace platform {
class WalkMap;
}

namespace Game {

/// A grid with squares of one metre that tells where cars can drive: on streets, and in yards, gardens and
/// meadows.
class DriveGround {
public:
    enum class Kind : uint8_t {
        Shut,
        /// A car has to knock something over, such as a hedge, or there is room only for people. Ways lead
        /// through such squares only if all others are much longer.
        Tight,
        Open
    };
    static constexpr int Side = 1152;  ///< number of squares from west to east, and from south to north

    inline static Static<std::weak_ptr<const DriveGround>> Current;  ///< expired while no city is loaded

    DriveGround() : squares(static_cast<size_t>(Side) * Side) {}
    static std::shared_ptr<DriveGround> Read(std::span<const std::byte> file);  ///< null if damaged
    std::vector<std::byte> Write() const;

    /// Marks all squares that can be reached from `start` on `map` as this kind. Squares that are already
    /// marked as a more open kind stay as they are.
    void Mark(const WalkMap& map, const Vector3& start, Kind kind);

    static int SquareAt(float metres);
    static Vector3 MiddleOf(int x, int z, float height);
    Kind At(int x, int z) const;
    /// Whether the straight line crosses only squares of this kind or a more open one.
    bool IsStraight(const Vector3& from, const Vector3& to, Kind kind = Kind::Open) const;

private:
    std::vector<Kind> squares;  ///< row by row, from the south-west corner
};

/// The shortest ways for a car from one place to all places around it, off the roads.
class WaysAround {
public:
    /// Distance of places that can't be reached.
    static constexpr float Never = std::numeric_limits<float>::infinity();

    /// Searches the ways from `from` in all directions, until it has reached the nearest of the points
    /// `roads` and a little further, or a cost of 300. `heading` is the direction that the car faces: places
    /// behind it cost more, since it has to turn round first. Zero: all directions cost the same.
    void Find(const DriveGround& ground, const std::vector<Vector3>& roads, const Vector3& from,
              const Vector3& heading);
    void Forget() { ground = nullptr; }
    bool IsEmpty() const { return !ground; }

    /// Cost of the way to a place: 1.75 for each metre, or 15 where it is tight. For comparison, a metre on a
    /// road costs 1. `Never` if the search hasn't reached the place.
    float MetresTo(const Vector3& place) const;
    std::vector<Vector3> WayTo(const Vector3& place) const;  ///< the way's corners, without start and end

private:
    /// The search covers `Reach` squares from the start in each direction, so each row has `Side` squares.
    static constexpr int Reach = 150, Side = 2 * Reach;
    int NumberOf(const Vector3& place) const;  ///< index of the square at `place`; -1 if that is too far away
    Vector3 PlaceOf(int number) const;

    const DriveGround* ground = nullptr;
    Vector3 start;
    int west = 0, south = 0;
    // One element for each square, row by row:
    std::vector<float> metres;  ///< cost of the way from the start to the square
    std::vector<int> previous;  ///< index of the previous square on the way there; -1: none
    std::vector<bool> isRoad;
    /// Squares that the search has yet to visit. The index is their cost in whole metres. The lists are kept,
    /// so that later searches don't allocate.
    std::vector<std::vector<int>> open;
};

}  // namespace Game
