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

/// What all things with the same model have in common, for example all palms.
struct CityKind {
    std::string model;
    /// Colliders in the model's space: middle and size of each, and its Euler angles if it is turned.
    std::vector<std::vector<Vector3>> boxes;
    bool mesh = false;  ///< uses the visible mesh as the collider, instead of `boxes`
    /// Stays a separate object when the camera is far away. Others are then part of their square's mesh.
    bool alone = false;
    bool airy = false;   ///< made of thin rods; has no shadow at low quality, where it would be a dark blot
    bool loose = false;  ///< flies away when a vehicle hits it
    /// Tonnes; mass of the heaviest vehicle that it stops. Heavier vehicles push it over. 0: it stops all.
    float rooted = 0;
    /// Metres. The thing is hidden while the camera is nearer to it, so as not to block the sight. 0: never.
    float room = 0;
    std::vector<Vector3> lamps;  ///< places, relative to the thing, that it lights up in the evening
    /// Parts with components of their own, for example the wheel of a Ferris wheel, which turns. The key is
    /// the part's name, the value is the path of the template from which the part is made.
    OrderedMap<std::string, std::string> living;
    static void Describe(TypeBuilder<CityKind>& type);
};

/// One thing in the city, for example a certain palm.
struct CityThing {
    std::string model, name;
    Vector3 at;
    float turn = 0, size = 1;
    Vector3 stretch{1, 1, 1};
    Vector2 slope;  ///< how much the ground below it rises per metre along X and Z
    OrderedMap<std::string, std::string> colors;  ///< new colours such as "#DB4232", by material name
    static void Describe(TypeBuilder<CityThing>& type);

    Quaternion Rotation() const { return Quaternion::AngleAxis(turn, {0, 1, 0}); }
    Vector3 Scale() const { return stretch * size; }
};

/// All things that art/city/build.py has placed in the city: houses, trees, lamps and so on.
struct CityThings {
    std::vector<CityKind> models;
    std::vector<CityThing> things;
    static void Describe(TypeBuilder<CityThings>& type);
    static const CityThings* Current();  ///< reads the file at the first call; null if there is none

    const CityKind& KindOf(const CityThing& thing) const { return models[modelIndices.at(thing.model)]; }

private:
    static std::shared_ptr<const CityThings> Read();
    std::unordered_map<std::string, size_t> modelIndices;
};

}  // namespace Game
