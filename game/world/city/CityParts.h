#pragma once

#include <string>

#include "game/world/city/CityMap.h"
#include "game/world/city/CityThings.h"
#include "platform/core/Text.h"
#include "platform/models/Model.h"

// Shared by the source files of the class City. Other code doesn't need it.

namespace Game {

constexpr int MostSquares = 9;    // squares from the middle of the city to each side
constexpr float SquareSize = 64;  // metres; length of a side
constexpr float FarReach = 250;   // metres; squares farther away show only their skyline
constexpr float CarMass = 1500;   // kg; mass of an ordinary car

/// Path of the model with the ground and the simplified houses of a square.
inline std::string SquarePath(int x, int z) { return Format("city/chunks/{0}_{1}", x, z); }
inline std::string PathOf(const CityThing& thing) { return "models/" + thing.model; }

/// A part of a thing's model, with its pose in the city.
struct PlacedPart {
    const Model::Part& part;
    Vector3 at;
    Quaternion rotation;
    Vector3 scale;
};

/// Calls `visit(PlacedPart)` for each part of the model that has a mesh.
template <class Visitor>
void ForEachMesh(const CityThing& thing, const Model& model, Visitor visit) {
    auto rotation = thing.Rotation();
    auto scale = thing.Scale();
    for (auto& part : model.parts) {
        if (!part.mesh) continue;
        auto rest = model.AtRest(part.name);
        auto at = thing.at + rotation * (rest.position * scale);
        visit(PlacedPart{part, at, rotation * rest.rotation, scale});
    }
}

/// How one of CityKind::boxes is turned in the model's space.
inline Quaternion TurnOf(const std::vector<Vector3>& box) {
    return box.size() > 2 ? Quaternion::FromEuler(box[2]) : Quaternion();
}

/// Whether a part is water, which gets no collider: people wade in it.
inline bool IsWater(const Model::Part& part) { return part.name == "water"; }

/// Size of the invisible wall that fills a gap between two houses. The gap is too narrow for the camera, so
/// people couldn't be seen in there.
inline Vector3 SizeOfGap(const CityPlace& gap) {
    constexpr float Height = 6;
    return {gap.size.x, Height, gap.size.y};
}

}  // namespace Game
