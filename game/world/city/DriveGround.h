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

/// Where a car gets through, in squares of a metre: yards, gardens and meadows as well as streets.
class DriveGround {
public:
    enum class Kind : uint8_t {
        Shut,
        Tight,  ///< through a hedge, or where only people fit
        Open
    };
    static constexpr int Side = 1152;  ///< squares from west to east, and from south to north

    inline static Static<std::weak_ptr<const DriveGround>> Current;  ///< none without a city

    DriveGround() : squares(static_cast<size_t>(Side) * Side) {}
    static std::shared_ptr<DriveGround> Read(std::span<const std::byte> file);  ///< none for a damaged one
    std::vector<std::byte> Write() const;

    /// Whatever can be reached on that map, unless it is more open already.
    void Mark(const WalkMap& map, const Vector3& start, Kind kind);

    static int SquareAt(float metres);
    static Vector3 MiddleOf(int x, int z, float height);
    Kind At(int x, int z) const;
    /// So open, or more, all along.
    bool IsStraight(const Vector3& from, const Vector3& to, Kind kind = Kind::Open) const;

private:
    std::vector<Kind> squares;  ///< row by row
};

/// The ways from one place to all around it.
class WaysAround {
public:
    static constexpr float Never = std::numeric_limits<float>::infinity();

    /// Up to the roads' points that are nearest, and a little further. Who heads somewhere has to turn round
    /// first for what lies behind him.
    void Find(const DriveGround& ground, const std::vector<Vector3>& roads, const Vector3& from,
              const Vector3& heading);
    void Forget() { ground = nullptr; }
    bool IsEmpty() const { return !ground; }

    /// Over streets it would be so many metres. Never: too far, or shut.
    float MetresTo(const Vector3& place) const;
    std::vector<Vector3> WayTo(const Vector3& place) const;  ///< its corners, without both ends

private:
    static constexpr int Reach = 150, Side = 2 * Reach;  // squares
    int NumberOf(const Vector3& place) const;            ///< -1: too far
    Vector3 PlaceOf(int number) const;

    const DriveGround* ground = nullptr;
    Vector3 start;
    int west = 0, south = 0;
    // Of each square, row by row
    std::vector<float> metres;
    std::vector<int> before;  ///< from where one comes there
    std::vector<bool> isRoad;
    std::vector<std::vector<int>> open;  ///< by whole metres; kept, so that searches need no memory
};

}  // namespace Game
