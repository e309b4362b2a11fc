#include "game/world/vehicles/Dent.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <unordered_map>

#include "platform/core/Random.h"

namespace Game {
namespace {

/// Halves the long edges near a dent, so that there are vertices to move. Whether an edge is halved depends
/// only on its own ends. So both triangles at an edge treat it alike, and no gap opens between them.
class Refinement {
public:
    Refinement(Mesh& mesh, const Matrix4& toVehicle, const Dent& dent)
        : mesh(mesh), toVehicle(toVehicle), dent(dent) {}

    void Run() {
        auto solid = std::min(mesh.solidIndices, mesh.indices.size());
        Refine(solid, mesh.indices.size());  // the transparent triangles, which must stay the last ones
        auto added = Refine(0, solid);
        if (mesh.solidIndices == solid) mesh.solidIndices += added;
    }

private:
    using Triangle = std::array<uint32_t, 3>;

    /// Refines the triangles whose indices are from `first` to before `last`. Adds the new ones behind them
    /// and returns how many indices these have.
    size_t Refine(size_t first, size_t last) {
        std::vector<uint32_t> added;
        for (auto at = first; at + 2 < last; at += 3) {
            auto old = mesh.indices.begin() + static_cast<ptrdiff_t>(at);
            Triangle triangle{old[0], old[1], old[2]};
            while (Halve(triangle)) {
            }
            std::ranges::copy(triangle, old);
            while (!halves.empty()) {
                triangle = halves.back();
                halves.pop_back();
                while (Halve(triangle)) {
                }
                added.insert(added.end(), triangle.begin(), triangle.end());
            }
        }
        mesh.indices.insert(mesh.indices.begin() + static_cast<ptrdiff_t>(last), added.begin(), added.end());
        return added.size();
    }

    /// Cuts the triangle in two at the longest of its edges that must be halved, and puts one half aside.
    /// Returns false if no edge must be halved.
    bool Halve(Triangle& triangle) {
        // Metres. With longer edges, the bodywork would poke through stripes and lamps that lie on it.
        constexpr float LongestKept = 0.11f;
        Vector3 places[3];
        for (int i = 0; i < 3; ++i) places[i] = toVehicle.Apply(mesh.vertices[triangle[i]].position);
        auto longest = LongestKept;
        int cut = -1;
        for (int i = 0; i < 3; ++i) {
            auto &a = places[i], &b = places[(i + 1) % 3];
            auto length = (a - b).Length();
            if (length <= longest) continue;
            if (((a + b) * 0.5f - dent.middle).Length() >= dent.radius + length / 2) continue;
            longest = length;
            cut = i;
        }
        if (cut < 0) return false;
        auto a = triangle[cut], b = triangle[(cut + 1) % 3], c = triangle[(cut + 2) % 3];
        auto middle = MiddleOf(a, b);
        halves.push_back({middle, b, c});
        triangle = {a, middle, c};
        return true;
    }

    uint32_t MiddleOf(uint32_t a, uint32_t b) {
        auto edge = uint64_t(std::min(a, b)) << 32 | std::max(a, b);
        auto [found, isNew] = middles.try_emplace(edge, static_cast<uint32_t>(mesh.vertices.size()));
        if (!isNew) return found->second;
        auto vertex = mesh.vertices[a];
        auto& other = mesh.vertices[b];
        vertex.position = (vertex.position + other.position) * 0.5f;
        vertex.normal = Normalized(vertex.normal + other.normal);
        vertex.shade = (vertex.shade + other.shade) / 2;
        mesh.vertices.push_back(vertex);
        return found->second;
    }

    Mesh& mesh;
    const Matrix4& toVehicle;
    const Dent& dent;
    std::vector<Triangle> halves;                    ///< that still have to be refined
    std::unordered_map<uint64_t, uint32_t> middles;  ///< edge → the vertex in its middle
};

/// How far a place moves inwards, and the direction in which its neighbours move farther. That direction is
/// as long as the difference for a neighbour one metre away.
struct Push {
    float length;
    Vector3 slope;
};

Push PushAt(const Dent& dent, std::span<const Bounds> rigid, const Vector3& place) {
    auto away = place - dent.middle;
    auto distance = away.Length();
    if (dent.randomness > 0) distance *= Random::Current().Range(1 - dent.randomness, 1 + dent.randomness);
    auto steepness = dent.depth / dent.radius;
    Push push{dent.depth - distance * steepness, -Normalized(away) * steepness};
    if (push.length <= 0) return {0, {}};
    for (auto& thing : rigid) {
        auto gap = place - thing.center;
        auto room = gap.Length() - thing.radius;
        if (room <= 0) return {0, {}};
        if (room < push.length) push = {room, Normalized(gap)};
    }
    return push;
}

Vector3 NearestOnEdge(const Vector3& place, const Vector3& a, const Vector3& b) {
    auto way = b - a;
    return a + way * std::clamp(Dot(place - a, way) / std::max(Dot(way, way), 1e-9f), 0.0f, 1.0f);
}

/// Finds the point of a surface that is nearest to `place`, and at least `room` away from rigid things.
struct NearestPoint {
    Vector3 place;
    std::span<const Bounds> rigid;
    float room;
    Vector3 found;
    float distance = std::numeric_limits<float>::max();  ///< of the point that was found; at first none

    void LookAt(const Vector3& point) {
        auto away = (point - place).Length();
        auto isCrowded = [&](auto& thing) { return (point - thing.center).Length() < thing.radius + room; };
        if (away >= distance || std::ranges::any_of(rigid, isCrowded)) return;
        distance = away;
        found = point;
    }

    void LookAt(const Vector3& a, const Vector3& b, const Vector3& c) {
        auto normal = Cross(b - a, c - a);
        auto square = Dot(normal, normal), above = Dot(place - a, normal);
        if (above * above >= distance * distance * square)
            return;  // even the triangle's plane is farther away
        auto foot = place - normal * (above / square);
        auto isInside = [&](auto& from, auto& to) { return Dot(Cross(to - from, foot - from), normal) >= 0; };
        if (isInside(a, b) && isInside(b, c) && isInside(c, a)) return LookAt(foot);
        LookAt(NearestOnEdge(place, a, b));
        LookAt(NearestOnEdge(place, b, c));
        LookAt(NearestOnEdge(place, c, a));
    }
};

}  // namespace

void Dent::MoveToSurface(std::span<const Part> parts, std::span<const Bounds> rigid) {
    constexpr float Room = 0.2f;  // metres between the middle and rigid things, less for a flat dent
    // Look from where the vehicle ends. From there, the nearest point belongs to its outside.
    auto end = std::numeric_limits<float>::max();
    for (auto& part : parts) {
        for (auto& vertex : part.mesh.vertices)
            end = std::min(end, Dot(part.toVehicle.Apply(vertex.position) - middle, inwards));
    }
    NearestPoint nearest{middle + inwards * end, rigid, std::min(Room, depth), middle};
    for (auto& part : parts) {
        auto& indices = part.mesh.indices;
        auto corner = [&](size_t at) {
            return part.toVehicle.Apply(part.mesh.vertices[indices[at]].position);
        };
        // Windows are left out, as a dent in them is hardly visible.
        auto solid = std::min(part.mesh.solidIndices, indices.size());
        for (size_t at = 0; at + 2 < solid; at += 3)
            nearest.LookAt(corner(at), corner(at + 1), corner(at + 2));
    }
    middle = nearest.found;
}

float Dent::DepthAt(const Vector3& place, const Vector3& direction) const {
    auto share = std::max(1 - (place - middle).Length() / radius, 0.0f);
    return depth * share * std::max(Dot(inwards, direction), 0.0f);
}

void Dent::Apply(Mesh& mesh, const Matrix4& toVehicle, std::span<const Bounds> rigid) const {
    // A mesh with more vertices isn't refined any further. A car gets there after some ten hard crashes on
    // all sides, a bus after five.
    constexpr size_t MostVertices = 16'000;
    if (mesh.vertices.size() < MostVertices) Refinement(mesh, toVehicle, *this).Run();

    constexpr float Darkening = 1.2f;  // share of the sky's light that a dent loses for each metre of depth
    auto& m = toVehicle.m;
    Vector3 axes[]{{m[0], m[1], m[2]}, {m[4], m[5], m[6]}, {m[8], m[9], m[10]}};  // of the mesh's space
    auto toMesh = toVehicle.Inverse();
    auto way = toMesh.Apply(inwards) - toMesh.Apply({});
    for (auto& vertex : mesh.vertices) {
        auto [length, slope] = PushAt(*this, rigid, toVehicle.Apply(vertex.position));
        if (length == 0) continue;
        vertex.position = vertex.position + way * length;
        vertex.shade *= std::max(1 - length * Darkening, 0.0f);
        // The surface tilts, because its points move by different lengths.
        Vector3 tilt{Dot(axes[0], slope), Dot(axes[1], slope), Dot(axes[2], slope)};
        auto stretch = std::max(1 + Dot(inwards, slope), 0.2f);
        vertex.normal = Normalized(vertex.normal - tilt * (Dot(way, vertex.normal) / stretch));
    }
    ++mesh.version;
}

}  // namespace Game
