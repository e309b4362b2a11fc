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
    uint32_t area = 0;  ///< Detour's number of the map's polygon that contains the place; 0 if none does
};

/// A navigation mesh (navmesh): it knows where people can walk, and finds the ways there. Bake() makes it
/// from a WalkGround. Write() and Read() keep it in a file.
class WalkMap {
public:
    static void Describe(TypeBuilder<WalkMap>&) {}
    static std::shared_ptr<WalkMap> Bake(const WalkGround& ground);
    /// Returns null if the file is damaged or has another version.
    static std::shared_ptr<WalkMap> Read(std::span<const std::byte> file);
    std::vector<std::byte> Write() const;
    ~WalkMap();

    /// The nearest place on the map, at most `reach` metres away on each axis; nullopt if there is none.
    std::optional<WalkPoint> Nearest(const Vector3& place, float reach = 3) const;
    /// Finds the shortest way and fills in its corners, with the goal as the last one. Returns false if the
    /// goal can't be reached: then the way leads to the reachable place that is nearest to the goal.
    bool FindWay(const WalkPoint& from, const WalkPoint& to, std::vector<Vector3>& corners) const;
    /// Whether the straight way from one place to another stays on the map.
    bool IsFree(const WalkPoint& from, const Vector3& to) const;
    /// Goes straight towards a place and slides along the map's edges. Returns where it ends.
    WalkPoint Walk(const WalkPoint& from, const Vector3& to) const;
    /// Removes all places that can't be reached from `from`, for example roofs and the inside of houses.
    void KeepReachable(const Vector3& from);
    dtNavMesh& InDetour() const;  ///< the mesh of the Detour library, for benchmarks

private:
    WalkMap();
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}  // namespace platform
