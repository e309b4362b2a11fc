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

// The types of the files that art/city/build.py writes into assets/city. Positions are in metres: x points
// east, y up, z north. Headings (`turn`) are degrees, clockwise from north.

/// A lane for traffic in one direction. It ends at a junction, or leads through one.
struct CityLane {
    std::vector<Vector3> points;
    std::vector<int32_t> next;  ///< indices of the lanes that continue from its end
    float speed = 50;           ///< km/h at which traffic drives here
    int32_t junction = -1;      ///< number of the junction that the lane leads through; -1: none
    int32_t phase = -1;         ///< lanes of a junction with the same phase are green together; -1: no lights
    static void Describe(TypeBuilder<CityLane>& type);
};

/// A point of the network that people walk along: pavements, crossings, alleys and the park's paths.
struct CityWalk {
    Vector3 at;
    std::vector<int32_t> next;  ///< indices of the neighbouring points; each link leads both ways
    static void Describe(TypeBuilder<CityWalk>& type);
};

struct CityPose {
    Vector3 at;
    float turn = 0;
    static void Describe(TypeBuilder<CityPose>& type);
};

/// A place with a meaning for the game, for example a cash machine, a free lot or a race.
struct CityPlace {
    std::string kind, name;  ///< for example "cash_machine" and "cash_machine_3"
    Vector3 at;
    float turn = 0;
    Vector2 size;                ///< width and length in metres, for free lots and other areas
    float radius = 0;            ///< metres; the radius of areas for fights
    std::vector<int32_t> spots;  ///< indices in CityMap::walks of the points that lie within the place
    Vector3 player;              ///< for a car's place in the garage: where the player stands beside the car
    std::vector<CityPose> grid;  ///< where the rivals in a race start; the player starts at `at`
    std::vector<Vector3> course;
    CityPose finish;
    float metres = 0;  ///< length of a race's course
    static void Describe(TypeBuilder<CityPlace>& type);
};

/// The square area of the city that the minimap's picture shows. `west` and `north` are the positions of
/// these two edges, `metres` is the length of a side.
struct CityPicture {
    float west = 0, north = 0, metres = 0;
    static void Describe(TypeBuilder<CityPicture>& type);
};

/// The city's lanes, footpaths and places, as traffic, people and missions use them.
class CityMap {
public:
    static const CityMap& Current();  ///< reads the files at the first call; without files, the map is empty

    std::vector<CityLane> lanes;
    std::vector<CityWalk> walks;
    std::vector<CityPlace> places;
    std::vector<Vector2> border;  ///< corners, as x and z, of the wall around the city
    float water = 0, bed = 0;     ///< heights of the sea's surface and of its bed
    CityPicture picture;

    std::vector<const CityPlace*> Places(std::string_view kind) const;  ///< of a kind such as "car"
    const CityPlace* Place(std::string_view name) const;                ///< null if there is none

private:
    static std::shared_ptr<const CityMap> Read();
};

}  // namespace Game
