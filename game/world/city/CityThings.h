#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/core/OrderedMap.h"
#include "platform/core/TypeOf.h"
#include "platform/models/Model.h"

namespace Game {

/// A kind of thing that stands in the city.
struct CityKind {
    std::string model;
    std::vector<std::vector<Vector3>>
        boxes;                   ///< that it collides with: middle and size of each, in its space
    bool mesh = false;           ///< collides as it looks, instead
    bool alone = false;          ///< no part of its chunk's distant mesh
    bool airy = false;           ///< all rods: a coarse picture of its shadow would be blots
    bool loose = false;          ///< flies when a vehicle runs into it
    float rooted = 0;            ///< tonnes of the heaviest vehicle that it stops; others push it over
    float room = 0;              ///< metres around its middle where a camera would see it from within
    std::vector<Vector3> lamps;  ///< spots on the ground where its light falls in the evening
    OrderedMap<std::string, std::string> living;  ///< parts that are copies of templates: what those do
    static void Describe(TypeBuilder<CityKind>& type);
};

struct CityThing {
    std::string model, name;
    Vector3 at;
    float turn = 0, size = 1;
    Vector3 stretch{1, 1, 1};
    Vector2 slope;  ///< how much the ground below it rises per metre along X and Z
    OrderedMap<std::string, std::string> colors;  ///< "#DB4232", by the material's name
    static void Describe(TypeBuilder<CityThing>& type);

    Quaternion Rotation() const { return Quaternion::AngleAxis(turn, {0, 1, 0}); }
    Vector3 Scale() const { return stretch * size; }
};

/// Everything that art/city has put somewhere: houses, trees, lamps.
struct CityThings {
    std::vector<CityKind> models;
    std::vector<CityThing> things;
    static void Describe(TypeBuilder<CityThings>& type);
    static const CityThings* Current();  ///< read when somebody first asks; none without a city

    const CityKind& KindOf(const CityThing& thing) const { return models[numbers.at(thing.model)]; }

private:
    static std::shared_ptr<const CityThings> Read();
    std::unordered_map<std::string, size_t> numbers;
};

}  // namespace Game
