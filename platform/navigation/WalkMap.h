#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"
#include "platform/navigation/WalkGround.h"

class dtNavMesh;

namespace platform {

/// A place on a WalkMap.
struct WalkPoint {
    Vector3 place;
    uint32_t area = 0;  ///< of the map; 0: none
};

/// A navmesh: where people can walk, and the ways there. Made once from the ground, and kept in a file.
class WalkMap {
public:
    static void Describe(TypeBuilder<WalkMap>&) {}
    static std::shared_ptr<WalkMap> Bake(const WalkGround& ground);
    static std::shared_ptr<WalkMap> Read(std::span<const std::byte> file);  ///< none for a damaged one
    std::vector<std::byte> Write() const;
    ~WalkMap();

    /// The nearest place to walk on, up to so many metres away on each axis.
    std::optional<WalkPoint> Nearest(const Vector3& place, float reach = 3) const;
    /// Fills in the corners of the shortest way, the goal last. False when there is none: then they lead to
    /// the nearest place that can be reached.
    bool FindWay(const WalkPoint& from, const WalkPoint& to, std::vector<Vector3>& corners) const;
    /// Whether one gets there straight ahead.
    bool IsFree(const WalkPoint& from, const Vector3& to) const;
    /// Walks straight on and slides along edges.
    WalkPoint Walk(const WalkPoint& from, const Vector3& to) const;
    /// Forgets what can't be reached from there: roofs, and what lies inside of houses.
    void KeepReachable(const Vector3& from);
    dtNavMesh& InDetour() const;  ///< to compare with

private:
    WalkMap();
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}  // namespace platform
