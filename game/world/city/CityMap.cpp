#include "game/world/city/CityMap.h"

#include <algorithm>

#include "game/base/Static.h"
#include "platform/resources/Resources.h"

namespace Game {
namespace {

struct Roads {
    std::vector<CityLane> lanes;
    static void Describe(TypeBuilder<Roads>& type) { type.Field<&Roads::lanes>(); }
};

struct Walks {
    std::vector<CityWalk> spots;
    static void Describe(TypeBuilder<Walks>& type) { type.Field<&Walks::spots>(); }
};

struct PlacesFile {
    float water = 0, bed = 0;
    CityPicture map;
    std::vector<Vector2> border;
    std::vector<CityPlace> places;
    static void Describe(TypeBuilder<PlacesFile>& type) {
        type.Field<&PlacesFile::water>()
            .Field<&PlacesFile::bed>()
            .Field<&PlacesFile::map>()
            .Field<&PlacesFile::border>()
            .Field<&PlacesFile::places>();
    }
};

}  // namespace

void CityLane::Describe(TypeBuilder<CityLane>& type) {
    type.Field<&CityLane::points>()
        .Field<&CityLane::next>()
        .Field<&CityLane::speed>()
        .Field<&CityLane::junction>()
        .Field<&CityLane::phase>();
}

void CityWalk::Describe(TypeBuilder<CityWalk>& type) { type.Field<&CityWalk::at>().Field<&CityWalk::next>(); }

void CityPose::Describe(TypeBuilder<CityPose>& type) { type.Field<&CityPose::at>().Field<&CityPose::turn>(); }

void CityPlace::Describe(TypeBuilder<CityPlace>& type) {
    type.Field<&CityPlace::kind>()
        .Field<&CityPlace::name>()
        .Field<&CityPlace::at>()
        .Field<&CityPlace::turn>()
        .Field<&CityPlace::size>()
        .Field<&CityPlace::radius>()
        .Field<&CityPlace::spots>()
        .Field<&CityPlace::player>()
        .Field<&CityPlace::grid>()
        .Field<&CityPlace::course>()
        .Field<&CityPlace::finish>()
        .Field<&CityPlace::metres>();
}

void CityPicture::Describe(TypeBuilder<CityPicture>& type) {
    type.Field<&CityPicture::west>().Field<&CityPicture::north>().Field<&CityPicture::metres>();
}

const CityMap& CityMap::Current() {
    static Static<std::shared_ptr<const CityMap>> read;
    if (!*read) read = Read();
    return **read;
}

std::shared_ptr<const CityMap> CityMap::Read() {
    auto map = std::make_shared<CityMap>();
    auto& resources = Resources::Current();
    if (auto roads = resources.LoadSettings<Roads>("city/roads")) map->lanes = std::move(roads->lanes);
    if (auto walks = resources.LoadSettings<Walks>("city/walks")) map->walks = std::move(walks->spots);
    if (auto known = resources.LoadSettings<PlacesFile>("city/places")) {
        map->places = std::move(known->places);
        map->border = std::move(known->border);
        map->water = known->water;
        map->bed = known->bed;
        map->picture = known->map;
    }
    return map;
}

std::vector<const CityPlace*> CityMap::Places(std::string_view kind) const {
    std::vector<const CityPlace*> found;
    for (auto& place : places) {
        if (place.kind == kind) found.push_back(&place);
    }
    return found;
}

const CityPlace* CityMap::Place(std::string_view name) const {
    auto found = std::ranges::find(places, name, &CityPlace::name);
    return found == places.end() ? nullptr : &*found;
}

}  // namespace Game
