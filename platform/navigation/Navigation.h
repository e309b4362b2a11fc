#pragma once

#include <array>
#include <memory>
#include <vector>

#include "platform/core/Math.h"
#include "platform/core/Reachable.h"
#include "platform/navigation/WalkMap.h"

namespace platform {

/// A round obstacle that walkers avoid: a person, or a part of an Obstacle. Its owner adds it with
/// Navigation::Put(), and must call Remove() before destroying it.
struct InTheWay {
    Vector3 place;
    float radius = 0.35f;  ///< metres
    /// Centre of the whole obstacle of which this is a part. Walkers pass the obstacle on the side that is
    /// nearer to them.
    Vector3 middle;
    /// The component to which the obstacle belongs. Walkers don't avoid their own obstacles.
    const void* owner = nullptr;

private:
    friend class Navigation;
    /// Neighbours in the list of obstacles that are in the same cell of Navigation.
    InTheWay *next = nullptr, *before = nullptr;
    int cell = -1;
};

/// The map on which all Navigators walk, and the obstacles on it. Without a map, Navigators walk straight
/// to their goals.
class Navigation : public Reachable<Navigation> {
public:
    Navigation() = default;

    std::shared_ptr<WalkMap> map;

    /// Changes a direction so that it leads past obstacles ahead. `direction` and the result have a length of
    /// 1 or less. With a higher speed (m/s), it looks further ahead.
    Vector3 KeepAside(const InTheWay& self, const Vector3& direction, float speed) const;

    void Put(InTheWay& thing);  ///< adds an obstacle; call this again after changing its `place`
    void Remove(InTheWay& thing);

private:
    /// Metres. Must be at least the distance at which KeepAside() notices obstacles, because it searches only
    /// the walker's cell and the cells around it.
    static constexpr float CellSize = 5;
    static constexpr int Cells = 4096;  ///< 64 x 64; the grid repeats, so places 320 m apart share a cell
    static int CellOf(int x, int z);
    static int CellAt(float metres);

    std::array<InTheWay*, Cells> cells{};
};

}  // namespace platform
