#include "game/world/city/Lakes.h"

#include <algorithm>

namespace Game {
namespace {

constexpr std::string_view Water = "sea";  // name of the material that all water in the models has

bool IsWithin(const std::array<Vector3, 3>& triangle, const Vector3& place) {
    auto side = [&](const Vector3& a, const Vector3& b) {
        return (b.x - a.x) * (place.z - a.z) - (b.z - a.z) * (place.x - a.x);
    };
    auto& [a, b, c] = triangle;
    auto [least, most] = std::minmax({side(a, b), side(b, c), side(c, a)});
    return least >= 0 || most <= 0;
}

}  // namespace

std::shared_ptr<const Mesh> Lakes::Dig(const std::shared_ptr<const Mesh>& ground, const Vector3& at) {
    constexpr float Deep = 0.5f;  // metres; as deep as the sea beside the quays
    auto isWater = [&](const MeshVertex& vertex) {
        auto& look = ground->materials[vertex.material];
        return look && look->name == Water;
    };
    if (ground->materials.empty() || std::ranges::none_of(ground->vertices, isWater)) return ground;
    auto dug = std::make_shared<Mesh>(*ground);
    auto& lake = lakes.emplace_back();
    for (auto& vertex : dug->vertices) {
        if (isWater(vertex)) vertex.position.y -= Deep;
    }
    for (size_t i = 0; i + 2 < ground->indices.size(); i += 3) {
        auto corner = [&](size_t number) -> auto& { return ground->vertices[ground->indices[i + number]]; };
        if (!isWater(corner(0))) continue;
        lake.Add({at + corner(0).position, at + corner(1).position, at + corner(2).position});
    }
    return dug;
}

/// Only level triangles count as the water's surface, not a fountain's jets.
void Lakes::Add(const Mesh& water, const Vector3& at, const Quaternion& rotation, const Vector3& scale) {
    constexpr float Level = 0.01f;  // metres; the largest difference in height within a level triangle
    auto& lake = lakes.emplace_back();
    for (size_t i = 0; i + 2 < water.indices.size(); i += 3) {
        auto corner = [&](size_t number) {
            return at + rotation * (water.vertices[water.indices[i + number]].position * scale);
        };
        std::array triangle{corner(0), corner(1), corner(2)};
        auto [low, high] = std::minmax({triangle[0].y, triangle[1].y, triangle[2].y});
        if (high - low < Level) lake.Add(triangle);
    }
}

void Lakes::Lake::Add(const std::array<Vector3, 3>& triangle) {
    surface.push_back(triangle);
    for (auto& place : triangle) {
        lower = {std::min(lower.x, place.x), std::min(lower.y, place.z)};
        upper = {std::max(upper.x, place.x), std::max(upper.y, place.z)};
    }
}

std::optional<float> Lakes::LevelAt(const Vector3& place) const {
    for (auto& [surface, lower, upper] : lakes) {
        if (place.x < lower.x || place.x > upper.x || place.z < lower.y || place.z > upper.y) continue;
        auto found = std::ranges::find_if(surface, [&](auto& each) { return IsWithin(each, place); });
        if (found != surface.end()) return (*found)[0].y;
    }
    return {};
}

}  // namespace Game
