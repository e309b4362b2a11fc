#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/core/OrderedMap.h"
#include "platform/core/TypeOf.h"

namespace Game {

// What art/city/build.py writes into assets/city, in metres: x east, y up, z north. Headings are clockwise
// from north, in degrees.

/// One direction of traffic, up to a junction or through one.
struct CityLane {
    std::vector<Vector3> points;
    std::vector<int32_t> next;  ///< lanes that go on from its end
    float speed = 50;           ///< km/h that are right here
    int32_t junction = -1;      ///< that it leads through
    int32_t phase = -1;         ///< lanes of a junction with the same one are green together; -1: no lights
    static void Describe(TypeBuilder<CityLane>& type);
};

/// Where people walk: on pavements, over crossings, through alleys and the park.
struct CityWalk {
    Vector3 at;
    std::vector<int32_t> next;  ///< neighbours, to and fro
    static void Describe(TypeBuilder<CityWalk>& type);
};

struct CityPose {
    Vector3 at;
    float turn = 0;
    static void Describe(TypeBuilder<CityPose>& type);
};

/// Something that the game looks up.
struct CityPlace {
    std::string kind, name;  ///< "cash_machine", "cash_machine_3"
    Vector3 at;
    float turn = 0;
    Vector2 size;                ///< of free lots and the like: across and along
    float radius = 0;            ///< of a fight's field
    std::vector<int32_t> spots;  ///< walks that belong to it
    Vector3 player;              ///< of a garage's slot: where the player stands
    std::vector<CityPose> grid;  ///< of a race: where the cars start
    std::vector<Vector3> course;
    CityPose finish;
    float metres = 0;  ///< length of the course
    static void Describe(TypeBuilder<CityPlace>& type);
};

/// The square that the picture of the map shows.
struct CityPicture {
    float west = 0, north = 0, metres = 0;
    static void Describe(TypeBuilder<CityPicture>& type);
};

/// The city as everything in the game knows it: where one can drive, walk and find things.
class CityMap {
public:
    static const CityMap& Current();  ///< read when somebody first asks; empty without a city

    std::vector<CityLane> lanes;
    std::vector<CityWalk> walks;
    std::vector<CityPlace> places;
    std::vector<Vector2> border;  ///< x and z of the line that nobody crosses
    float water = 0, bed = 0;     ///< heights of the sea's surface and of the ground below
    CityPicture picture;

    std::vector<const CityPlace*> Places(std::string_view kind) const;  ///< all of "car", "crowd", ...
    const CityPlace* Place(std::string_view name) const;

private:
    static std::shared_ptr<const CityMap> Read();
};

}  // namespace Game
