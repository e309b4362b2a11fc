#include "game/world/vehicles/TowTruck.h"

#include <algorithm>
#include <vector>

#include "game/world/city/City.h"
#include "platform/physics/Physics.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

/// Between two points of a lane.
struct Spot {
    Vector3 at, way;
    float away;
};

/// None in a scene without the city: its map is there, but its roads would lead through gardens.
std::vector<Spot> FindRoadsAround(const Vector3& place) {
    constexpr float Far = 300;  // metres
    if (!City::Ins->Get()) return {};
    std::vector<Spot> spots;
    for (auto& lane : CityMap::Current().lanes) {
        for (size_t i = 0; lane.junction < 0 && i + 1 < lane.points.size(); ++i) {
            auto at = (lane.points[i] + lane.points[i + 1]) * 0.5f;
            auto away = (at - place).Length();
            if (away < Far) spots.push_back({at, lane.points[i + 1] - lane.points[i], away});
        }
    }
    std::ranges::sort(spots, {}, &Spot::away);
    return spots;
}

/// For a bus, and nothing as low as a bonnet or a scooter may stand there.
bool IsFreeRoad(const Spot& spot, const SceneObject& vehicle) {
    constexpr float Above = 0.5f;  // metres: kerbs and slopes are lower
    constexpr Vector3 Room{3, 2, 11};
    auto middle = spot.at + Vector3{0, Above + Room.y / 2, 0};
    auto there = Physics::Current().WithinBox(middle, Room, Quaternion::LookAlong(spot.way));
    return std::ranges::all_of(there, [&](auto other) { return other->Owner().IsBelow(vehicle); });
}

}  // namespace

Routine TowTruck::Watch(TowTruck& self) {
    constexpr float Between = 1;  // seconds
    constexpr int Patience = 4;   // looks
    for (int found = 0;;) {
        co_yield Seconds(Between);
        found = self.IsNeeded() ? found + 1 : 0;
        if (found < Patience) continue;
        self.Tow();
        found = 0;
    }
}

/// Who drives on through the water is left alone.
bool TowTruck::IsNeeded() const {
    constexpr float Leaning = 0.5f, Deep = 0.3f, Still = 1;  // cosine, metres, m/s
    auto body = Find<Body>();
    if (!body) return false;
    if ((Owner().Rotation() * Vector3{0, 1, 0}).y < Leaning) return true;
    auto& map = CityMap::Current();
    auto place = Owner().Position();
    auto isInWater = map.bed < map.water && place.y < City::WaterAt(place) - Deep;
    return isInWater && body->Velocity().Length() < Still;
}

void TowTruck::Tow() {
    constexpr float Drop = 0.3f;  // metres above the road
    auto& vehicle = Owner();
    auto spots = FindRoadsAround(vehicle.Position());
    auto free = std::ranges::find_if(spots, [&](auto& spot) { return IsFreeRoad(spot, vehicle); });
    auto isThere = free != spots.end();
    vehicle.SetPosition((isThere ? free->at : vehicle.Position()) + Vector3{0, Drop, 0});
    vehicle.SetRotation(isThere ? Quaternion::LookAlong(free->way)
                                : Quaternion::FromEuler({0, vehicle.Rotation().ToEuler().y, 0}));
    auto body = Find<Body>();
    body->SetVelocity({});
    body->SetTurning({});
}

void RegisterTowTruck(TypeRegistry& types) { AddComponent<TowTruck>(types, "Game.TowTruck"); }

}  // namespace Game
