#include "game/world/city/Lakes.h"

#include <algorithm>

namespace Game {
namespace {

constexpr std::string_view Water = "sea";  // the material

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
    constexpr float Deep = 0.5f;  // metres
    auto isWater = [&](const MeshVertex& vertex) {
        auto& look = ground->materials[vertex.material];
        return look && look->name == Water;
    };
    if (ground->materials.empty() || std::ranges::none_of(ground->vertices, isWater)) return ground;
    auto dug = std::make_shared<Mesh>(*ground);
    for (auto& vertex : dug->vertices) {
        if (isWater(vertex)) vertex.position.y -= Deep;
    }
    for (size_t i = 0; i + 2 < ground->indices.size(); i += 3) {
        auto corner = [&](size_t number) -> auto& { return ground->vertices[ground->indices[i + number]]; };
        if (!isWater(corner(0))) continue;
        surface.push_back({at + corner(0).position, at + corner(1).position, at + corner(2).position});
        for (auto& place : surface.back()) {
            lower = {std::min(lower.x, place.x), std::min(lower.y, place.z)};
            upper = {std::max(upper.x, place.x), std::max(upper.y, place.z)};
        }
    }
    return dug;
}

std::optional<float> Lakes::LevelAt(const Vector3& place) const {
    if (place.x < lower.x || place.x > upper.x || place.z < lower.y || place.z > upper.y) return {};
    auto found = std::ranges::find_if(surface, [&](auto& each) { return IsWithin(each, place); });
    return found == surface.end() ? std::nullopt : std::optional((*found)[0].y);
}

}  // namespace Game
