#include "platform/navigation/WalkMap.h"

#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <DetourNavMeshQuery.h>
#include <Recast.h>
#include <algorithm>
#include <cstring>
#include <unordered_set>

#include "platform/core/Checksum.h"
#include "platform/core/Errors.h"
#include "platform/core/Together.h"

namespace platform {
namespace {

// Metres: width of the map's cells, the unit of its heights, and the width of a tile
constexpr float Cell = 0.3f, CellHeight = 0.05f, TileSize = 48;
constexpr float Height = 1.8f;  // metres; lowest ceiling under which people can walk
constexpr float Steepest = 45;  // degrees; steepest slope on which people can walk
constexpr unsigned short Walkable = 1;
// Detour numbers a polygon by its tile and its place in that tile. Together, both numbers have this many
// bits: the more tiles a map has, the fewer polygons fit into each.
constexpr int BitsOfPlaces = 22;

struct Tile {
    unsigned char* data = nullptr;
    int size = 0;
};

template <class T, void (*Free)(T*)>
struct Freed {
    void operator()(T* value) const { Free(value); }
};
template <class T, void (*Free)(T*)>
using Owned = std::unique_ptr<T, Freed<T, Free>>;

/// Makes one tile of the map: a square with edges of TileSize.
class TileBaker {
public:
    TileBaker(const WalkGround& ground, const Vector3& lower, const Vector3& upper) : ground(ground) {
        config.cs = Cell;
        config.ch = CellHeight;
        config.walkableSlopeAngle = Steepest;
        config.walkableHeight = static_cast<int>(std::ceil(Height / CellHeight));
        config.walkableClimb = static_cast<int>(ground.highestStep / CellHeight + 1e-3f);
        config.walkableRadius = static_cast<int>(std::ceil(ground.halfWidth / Cell));
        config.maxSimplificationError = 1.3f;
        config.minRegionArea = 64;
        config.mergeRegionArea = 400;
        config.maxVertsPerPoly = 6;
        config.tileSize = static_cast<int>(TileSize / Cell);
        config.borderSize = config.walkableRadius + 3;
        config.width = config.height = config.tileSize + config.borderSize * 2;
        config.detailSampleDist = 6 * Cell;
        config.detailSampleMaxError = 0.15f;
        origin = lower;
        config.bmin[1] = lower.y, config.bmax[1] = upper.y;
    }

    Tile Bake(int x, int z);

private:
    void Place(int x, int z);
    bool Rasterize(rcHeightfield& solid);
    void MarkBlocks(rcCompactHeightfield& open);
    Tile Finish(const rcPolyMesh& polygons, const rcPolyMeshDetail& detail, int x, int z) const;

    const WalkGround& ground;
    Vector3 origin;
    rcConfig config{};
    rcContext context{false};
};

void TileBaker::Place(int x, int z) {
    auto border = static_cast<float>(config.borderSize) * Cell;
    config.bmin[0] = origin.x + static_cast<float>(x) * TileSize - border;
    config.bmin[2] = origin.z + static_cast<float>(z) * TileSize - border;
    config.bmax[0] = config.bmin[0] + TileSize + 2 * border;
    config.bmax[2] = config.bmin[2] + TileSize + 2 * border;
}

bool TileBaker::Rasterize(rcHeightfield& solid) {
    std::vector<int> inside;
    for (size_t i = 0; i < ground.corners.size(); i += 3) {
        auto& a = ground.points[ground.corners[i]];
        auto& b = ground.points[ground.corners[i + 1]];
        auto& c = ground.points[ground.corners[i + 2]];
        if (std::max({a.x, b.x, c.x}) < config.bmin[0] || std::min({a.x, b.x, c.x}) > config.bmax[0])
            continue;
        if (std::max({a.z, b.z, c.z}) < config.bmin[2] || std::min({a.z, b.z, c.z}) > config.bmax[2])
            continue;
        inside.insert(inside.end(), &ground.corners[i], &ground.corners[i] + 3);
    }
    if (inside.empty()) return false;
    auto points = &ground.points[0].x;
    auto pointCount = static_cast<int>(ground.points.size()), count = static_cast<int>(inside.size() / 3);
    std::vector<unsigned char> areas(count);
    rcMarkWalkableTriangles(&context, config.walkableSlopeAngle, points, pointCount, inside.data(), count,
                            areas.data());
    return rcRasterizeTriangles(&context, points, pointCount, inside.data(), areas.data(), count, solid,
                                config.walkableClimb);
}

/// Makes blocks impassable. Call it before rcErodeWalkableArea(), so that the map keeps the same distance
/// from blocks as from walls.
void TileBaker::MarkBlocks(rcCompactHeightfield& open) {
    for (auto& block : ground.blocks) {
        float points[12];
        for (size_t i = 0; i < 4; ++i) {
            points[i * 3] = block.corners[i].x;
            points[i * 3 + 1] = block.lower;
            points[i * 3 + 2] = block.corners[i].y;
        }
        rcMarkConvexPolyArea(&context, points, 4, block.lower - Height, block.upper, RC_NULL_AREA, open);
    }
}

Tile TileBaker::Bake(int x, int z) {
    Place(x, z);
    Owned<rcHeightfield, rcFreeHeightField> solid(rcAllocHeightfield());
    rcCreateHeightfield(&context, *solid, config.width, config.height, config.bmin, config.bmax, Cell,
                        CellHeight);
    if (!Rasterize(*solid)) return {};
    rcFilterLowHangingWalkableObstacles(&context, config.walkableClimb, *solid);
    rcFilterLedgeSpans(&context, config.walkableHeight, config.walkableClimb, *solid);
    rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, *solid);

    Owned<rcCompactHeightfield, rcFreeCompactHeightfield> open(rcAllocCompactHeightfield());
    rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *solid, *open);
    MarkBlocks(*open);
    rcErodeWalkableArea(&context, config.walkableRadius, *open);
    rcBuildDistanceField(&context, *open);
    rcBuildRegions(&context, *open, config.borderSize, config.minRegionArea, config.mergeRegionArea);

    Owned<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
    rcBuildContours(&context, *open, config.maxSimplificationError, config.maxEdgeLen, *contours);
    Owned<rcPolyMesh, rcFreePolyMesh> polygons(rcAllocPolyMesh());
    rcBuildPolyMesh(&context, *contours, config.maxVertsPerPoly, *polygons);
    if (!polygons->npolys) return {};
    std::fill_n(polygons->flags, polygons->npolys, Walkable);
    std::fill_n(polygons->areas, polygons->npolys, static_cast<unsigned char>(0));
    Owned<rcPolyMeshDetail, rcFreePolyMeshDetail> detail(rcAllocPolyMeshDetail());
    rcBuildPolyMeshDetail(&context, *polygons, *open, config.detailSampleDist, config.detailSampleMaxError,
                          *detail);
    return Finish(*polygons, *detail, x, z);
}

Tile TileBaker::Finish(const rcPolyMesh& polygons, const rcPolyMeshDetail& detail, int x, int z) const {
    dtNavMeshCreateParams from{};
    from.verts = polygons.verts, from.vertCount = polygons.nverts;
    from.polys = polygons.polys, from.polyCount = polygons.npolys, from.nvp = polygons.nvp;
    from.polyAreas = polygons.areas, from.polyFlags = polygons.flags;
    from.detailMeshes = detail.meshes;
    from.detailVerts = detail.verts, from.detailVertsCount = detail.nverts;
    from.detailTris = detail.tris, from.detailTriCount = detail.ntris;
    from.walkableHeight = Height, from.walkableRadius = ground.halfWidth,
    from.walkableClimb = ground.highestStep;
    from.tileX = x, from.tileY = z;
    std::copy_n(polygons.bmin, 3, from.bmin), std::copy_n(polygons.bmax, 3, from.bmax);
    from.cs = Cell, from.ch = CellHeight;
    from.buildBvTree = true;
    Tile tile;
    dtCreateNavMeshData(&from, &tile.data, &tile.size);
    return tile;
}

int BitsFor(int count) {
    int bits = 0;
    while ((1 << bits) < count) ++bits;
    return bits;
}

struct FileHead {
    char kind[4] = {'W', 'A', 'L', 'K'};
    uint32_t version = 2;
    uint32_t checksum = 0;  ///< of all that follows this field
    uint32_t tiles = 0;
    dtNavMeshParams mesh{};
};

uint32_t ChecksumOf(std::span<const std::byte> file) {
    return Checksum(file.subspan(offsetof(FileHead, tiles)));
}

}  // namespace

struct WalkMap::Parts {
    /// Returns false for impossible parameters, for example from a damaged file. Detour itself crashes if
    /// there are too many tiles.
    bool Begin(const dtNavMeshParams& params) {
        constexpr int MostNodes = 32768;  // places that a search may visit; enough to cross the whole city
        auto isSensible = params.maxTiles > 0 && params.maxTiles <= 1 << BitsOfPlaces &&
                          params.tileWidth == TileSize && params.tileHeight == TileSize;
        filter.setIncludeFlags(Walkable);
        return isSensible && dtStatusSucceed(mesh->init(&params)) &&
               dtStatusSucceed(query->init(mesh.get(), MostNodes));
    }
    void Add(const Tile& tile) {
        if (dtStatusFailed(mesh->addTile(tile.data, tile.size, DT_TILE_FREE_DATA, 0, nullptr)))
            dtFree(tile.data);
    }
    template <class Visitor>
    void ForEachTile(Visitor visit) const {
        const dtNavMesh& all = *mesh;
        for (int i = 0; i < all.getMaxTiles(); ++i) {
            if (auto tile = all.getTile(i); tile->header) visit(*tile);
        }
    }

    Owned<dtNavMesh, dtFreeNavMesh> mesh{dtAllocNavMesh()};
    Owned<dtNavMeshQuery, dtFreeNavMeshQuery> query{dtAllocNavMeshQuery()};
    dtQueryFilter filter;
    /// Buffers of FindWay(), kept to reuse their memory.
    mutable std::vector<dtPolyRef> way;
    mutable std::vector<Vector3> straight;
};

WalkMap::WalkMap() : parts(std::make_unique<Parts>()) {}
WalkMap::~WalkMap() = default;

dtNavMesh& WalkMap::InDetour() const { return *parts->mesh; }

std::shared_ptr<WalkMap> WalkMap::Bake(const WalkGround& ground) {
    Vector3 lower, upper;
    for (size_t i = 0; i < ground.points.size(); ++i) {
        auto& point = ground.points[i];
        lower =
            i ? Vector3{std::min(lower.x, point.x), std::min(lower.y, point.y), std::min(lower.z, point.z)}
              : point;
        upper =
            i ? Vector3{std::max(upper.x, point.x), std::max(upper.y, point.y), std::max(upper.z, point.z)}
              : point;
    }
    // Recast rounds heights up to multiples of CellHeight above lower.y. With lower.y
    // 1 mm above a whole metre, level ground and pavements rise by only 1 mm. With exactly a whole metre, a
    // rounding error could raise them by a whole CellHeight.
    lower.y = std::floor(lower.y) - 1 + 1e-3f;
    upper.y += 1;
    auto wide = static_cast<int>((upper.x - lower.x) / TileSize) + 1;
    auto deep = static_cast<int>((upper.z - lower.z) / TileSize) + 1;
    auto bits = BitsFor(wide * deep);

    std::shared_ptr<WalkMap> map(new WalkMap);
    dtNavMeshParams params{};
    params.orig[0] = lower.x, params.orig[1] = lower.y, params.orig[2] = lower.z;
    params.tileWidth = params.tileHeight = TileSize;
    params.maxTiles = 1 << bits;
    params.maxPolys = 1 << std::max(0, BitsOfPlaces - bits);
    if (!map->parts->Begin(params)) throw ArgumentError("The ground is too large for a walk map.");

    std::vector<Tile> tiles(static_cast<size_t>(wide) * deep);
    RunTogether(tiles.size(), [&](size_t i) {
        tiles[i] =
            TileBaker(ground, lower, upper).Bake(static_cast<int>(i) % wide, static_cast<int>(i) / wide);
    });
    for (auto& tile : tiles) {
        if (tile.data) map->parts->Add(tile);
    }
    return map;
}

std::shared_ptr<WalkMap> WalkMap::Read(std::span<const std::byte> file) {
    auto take = [&](void* to, size_t size) {
        if (file.size() < size) return false;
        std::memcpy(to, file.data(), size);
        file = file.subspan(size);
        return true;
    };
    FileHead head, expected;
    if (file.size() < sizeof head) return nullptr;
    auto checksum = ChecksumOf(file);
    take(&head, sizeof head);
    if (std::memcmp(head.kind, expected.kind, sizeof head.kind) || head.version != expected.version ||
        head.checksum != checksum)
        return nullptr;
    std::shared_ptr<WalkMap> map(new WalkMap);
    if (!map->parts->Begin(head.mesh)) return nullptr;
    for (uint32_t i = 0; i < head.tiles; ++i) {
        Tile tile;
        if (!take(&tile.size, sizeof tile.size) || tile.size <= 0) return nullptr;
        if (file.size() < static_cast<size_t>(tile.size)) return nullptr;
        tile.data = static_cast<unsigned char*>(dtAlloc(tile.size, DT_ALLOC_PERM));
        take(tile.data, tile.size);
        map->parts->Add(tile);
    }
    return map;
}

std::vector<std::byte> WalkMap::Write() const {
    std::vector<std::byte> file;
    auto put = [&](const void* from, size_t size) {
        auto bytes = static_cast<const std::byte*>(from);
        file.insert(file.end(), bytes, bytes + size);
    };
    FileHead head;
    head.mesh = *parts->mesh->getParams();
    parts->ForEachTile([&](const dtMeshTile&) { ++head.tiles; });
    put(&head, sizeof head);
    parts->ForEachTile([&](const dtMeshTile& tile) {
        put(&tile.dataSize, sizeof tile.dataSize);
        put(tile.data, tile.dataSize);
    });
    auto checksum = ChecksumOf(file);
    std::memcpy(file.data() + offsetof(FileHead, checksum), &checksum, sizeof checksum);
    return file;
}

std::optional<WalkPoint> WalkMap::Nearest(const Vector3& place, float reach) const {
    WalkPoint found;
    float around[3] = {reach, reach, reach};
    parts->query->findNearestPoly(&place.x, around, &parts->filter, &found.area, &found.place.x);
    return found.area ? std::optional(found) : std::nullopt;
}

bool WalkMap::FindWay(const WalkPoint& from, const WalkPoint& to, std::vector<Vector3>& corners) const {
    constexpr int MostAreas = 2048, MostCorners = 256;
    auto& way = parts->way;
    auto& straight = parts->straight;
    way.resize(MostAreas), straight.resize(MostCorners);
    int areas = 0, count = 0;
    corners.clear();
    parts->query->findPath(from.area, to.area, &from.place.x, &to.place.x, &parts->filter, way.data(), &areas,
                           MostAreas);
    if (!areas) return false;
    auto isWhole = way[areas - 1] == to.area;
    auto end = to.place;
    if (!isWhole) parts->query->closestPointOnPoly(way[areas - 1], &to.place.x, &end.x, nullptr);
    parts->query->findStraightPath(&from.place.x, &end.x, way.data(), areas, &straight[0].x, nullptr, nullptr,
                                   &count, MostCorners);
    for (int i = 1; i < count; ++i) corners.push_back(straight[i]);  // the first is the start of the way
    return isWhole;
}

bool WalkMap::IsFree(const WalkPoint& from, const Vector3& to) const {
    // Metres. The way counts as free even if the map's edge stops it this close to the end, because the
    // corners of ways lie exactly on that edge.
    constexpr float Touched = 0.2f;
    dtRaycastHit hit{};
    parts->query->raycast(from.area, &from.place.x, &to.x, &parts->filter, 0, &hit);
    return (1 - hit.t) * std::hypot(to.x - from.place.x, to.z - from.place.z) < Touched;
}

WalkPoint WalkMap::Walk(const WalkPoint& from, const Vector3& to) const {
    constexpr int MostAreas = 16;
    dtPolyRef passed[MostAreas];
    int count = 0;
    WalkPoint at = from;
    parts->query->moveAlongSurface(from.area, &from.place.x, &to.x, &parts->filter, &at.place.x, passed,
                                   &count, MostAreas);
    if (count) at.area = passed[count - 1];
    parts->query->getPolyHeight(at.area, &at.place.x, &at.place.y);
    return at;
}

void WalkMap::KeepReachable(const Vector3& from) {
    auto start = Nearest(from);
    if (!start) return;
    const dtNavMesh& mesh = *parts->mesh;
    std::unordered_set<dtPolyRef> reached{start->area};
    std::vector<dtPolyRef> open{start->area};
    while (!open.empty()) {
        const dtMeshTile* tile;
        const dtPoly* polygon;
        mesh.getTileAndPolyByRefUnsafe(open.back(), &tile, &polygon);
        open.pop_back();
        for (auto link = polygon->firstLink; link != DT_NULL_LINK; link = tile->links[link].next) {
            auto next = tile->links[link].ref;
            if (next && reached.insert(next).second) open.push_back(next);
        }
    }
    parts->ForEachTile([&](const dtMeshTile& tile) {
        auto first = mesh.getPolyRefBase(&tile);
        for (int i = 0; i < tile.header->polyCount; ++i) {
            if (!reached.contains(first | static_cast<dtPolyRef>(i))) tile.polys[i].flags = 0;
        }
    });
}

}  // namespace platform
