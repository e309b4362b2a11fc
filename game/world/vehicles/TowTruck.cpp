#include "game/world/vehicles/TowTruck.h"

#include <algorithm>
#include <vector>

#include "game/base/IHintArrow.h"
#include "game/base/Remark.h"
#include "game/world/city/City.h"
#include "game/world/controls/CameraFollow.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/Bumper.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "platform/physics/Physics.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

struct Spot {
    Vector3 at, way;
    float away;
};

/// Places on the roads, the nearest first. Each lies halfway between two points of a lane. Empty in a scene
/// without the city, because the CityMap contains the city's roads in every scene.
std::vector<Spot> FindRoads(const Vector3& from) {
    if (!City::Ins->Get()) return {};
    std::vector<Spot> spots;
    for (auto& lane : CityMap::Current().lanes) {
        for (size_t i = 0; lane.junction < 0 && i + 1 < lane.points.size(); ++i) {
            auto at = (lane.points[i] + lane.points[i + 1]) * 0.5f;
            spots.push_back({at, lane.points[i + 1] - lane.points[i], (at - from).Length()});
        }
    }
    std::ranges::sort(spots, {}, &Spot::away);
    return spots;
}

/// Level ground where the vehicle is and around it, the nearest first.
std::vector<Spot> FindGround(const SceneObject& vehicle) {
    constexpr int Directions = 12;
    // In metres. The search goes outwards to `Farthest` in steps of `Step`. It finds ground from `Above` the
    // vehicle's height to `Below` it.
    constexpr float Farthest = 40, Step = 4, Above = 3, Below = 6;
    auto way = Quaternion::FromEuler({0, vehicle.Rotation().ToEuler().y, 0}) * Vector3{0, 0, 1};
    std::vector<Spot> spots{{vehicle.Position(), way, 0}};
    for (auto away = Step; away <= Farthest; away += Step) {
        for (int i = 0; i < Directions; ++i) {
            auto aside = Quaternion::AngleAxis(360.0f / Directions * static_cast<float>(i), {0, 1, 0}) * way;
            auto from = vehicle.Position() + aside * away + Vector3{0, Above, 0};
            auto ground = Physics::Current().Cast({from, {0, -1, 0}, Above + Below});
            if (ground && ground->normal.y > 0.9f) spots.push_back({ground->point, way, away});
        }
    }
    return spots;
}

/// Whether there is room for a bus. Even something as low as a scooter is in the way.
bool IsFree(const Spot& spot, const SceneObject& vehicle) {
    constexpr float Above = 0.5f;  // metres; lower things are ignored, for example kerbs and slopes
    constexpr Vector3 Room{3, 2, 11};
    auto middle = spot.at + Vector3{0, Above + Room.y / 2, 0};
    auto there = Physics::Current().WithinBox(middle, Room, Quaternion::LookAlong(spot.way));
    return std::ranges::all_of(there, [&](auto other) { return other->Owner().IsBelow(vehicle); });
}

/// Makes the vehicle face the way to the mission. If it has to turn round for that, it changes to the other
/// side of the road, if there is room.
Spot FacingTheGoal(const Spot& found, const std::vector<Spot>& spots, const SceneObject& vehicle) {
    constexpr float RoadWidth = 14;
    auto player = Player::Instance->Get();
    auto arrow = player ? player->hintArrow.Get() : nullptr;
    auto ahead = arrow ? arrow->LeadsFrom(found.at) : Vector3{};
    if (Dot(found.way, ahead) >= 0) return found;
    for (auto& other : spots) {
        auto isBeside = (other.at - found.at).Length() < RoadWidth && Dot(other.way, ahead) > 0;
        if (isBeside && IsFree(other, vehicle)) return other;
    }
    return {found.at, found.way * -1, found.away};
}

bool IsPlayerIn(const SceneObject& vehicle) {
    auto machine = vehicle.Find<VehicleDriver>();
    return Player::IsPlayer(vehicle) || (machine && machine->isDriverInside());
}

}  // namespace

void TowTruck::OnCreate() { bumper = Find<Bumper>(); }

Routine TowTruck::Watch(TowTruck& self) {
    // In seconds: the time between two checks, and how long a vehicle may be lost before it is towed, on land
    // or in shallow water (`Patience`) and in deep water (`AtSea`).
    constexpr float Between = 0.5f, Patience = 4, AtSea = 1.5f;
    Vector3 before;  // where the vehicle was at the last check at which IsLost() was false
    for (float lost = 0;;) {
        co_yield Seconds(Between);
        auto isAtSea = std::exchange(self.isInDeepWater, false);
        lost = isAtSea || self.IsLost(before) ? lost + Between : 0;
        if (lost == 0) before = self.Owner().Position();
        if (!self.IsHeld() && lost < (isAtSea ? AtSea : Patience)) continue;
        self.Tow();
        lost = 0;
        self.tries = {};
    }
}

/// Whether the vehicle lies on its side, or gets nowhere in water. Driving on through shallow water and
/// parking there are fine, but not moving to and fro in a pool.
bool TowTruck::IsLost(const Vector3& before) const {
    // `Leaning` is the cosine of the angle from which a vehicle lies on its side. The others are in metres: a
    // vehicle may park in water up to `Deep`, and it gets on if it has moved by more than `Far`.
    constexpr float Leaning = 0.5f, Deep = 0.3f, Far = 4;
    if ((Owner().Rotation() * Vector3{0, 1, 0}).y < Leaning) return true;
    auto& map = CityMap::Current();
    auto place = Owner().Position();
    if (map.bed >= map.water || (place - before).Length() > Far) return false;
    auto wantsOut = bumper && bumper->DrivingDirection() != 0;
    return City::WaterAt(place) - place.y > (wantsOut ? 0 : Deep);
}

/// Measures for how long the driver has tried to get away.
void TowTruck::OnFrame() {
    constexpr float Rolling = 0.5f;  // m/s; a wedged vehicle trembles more slowly
    auto seconds = World().Time().Delta();
    // What the driver wants, not the vehicle's speed: a wedged vehicle trembles.
    auto direction = bumper ? bumper->DrivingDirection() : 0;
    if (direction != 0) {
        if (std::exchange(tries.pause, 0.0f) > 0) tries.press = 0;
        tries.press += seconds;
        (direction > 0 ? tries.ahead : tries.back) += seconds;
        auto speed = Dot(Find<Body>()->Velocity(), Owner().Rotation() * Vector3{0, 0, 1});
        (speed > 0 ? tries.hasRolledAhead : tries.hasRolledBack) |= std::abs(speed) > Rolling;
    } else if ((tries.pause += seconds) > 2 * tries.press) {
        // Forget the tries of a driver who only taps the pedals now and then, for example in a queue.
        tries.ahead = std::max(tries.ahead - seconds, 0.0f);
        tries.back = std::max(tries.back - seconds, 0.0f);
    }
}

/// Whether the vehicle is stuck, and its driver has tried both directions. A driver who only pushes ahead may
/// want to push something down, and then needs a moment to back away from it.
bool TowTruck::IsHeld() {
    // If the vehicle moves by more than `Moved` metres, it isn't stuck. `Patience` is how long the driver has
    // to try in all, and `Each` how long at least in each direction, in seconds: five tries of a second are
    // enough. A bus that backs off uphill needs 1.5 seconds for the first metre, and must not be towed in the
    // meantime.
    constexpr float Moved = 1, Patience = 4.5f, Each = 1.8f;
    constexpr float Room = 2;    // metres ahead or behind that are enough to drive away
    constexpr float Longer = 3;  // a driver who seems to be manoeuvring has to try this many times longer
    auto hasMoved = (Owner().Position() - tries.from).Length() > Moved;
    if (std::exchange(isDemolishing, false) || hasMoved) tries = {Owner().Position()};
    auto tried = tries.ahead + tries.back;
    if (tried < Patience || std::min(tries.ahead, tries.back) < Each) return false;
    // A vehicle that has rolled to and fro and has room ahead or behind probably isn't stuck.
    auto hasRolled = tries.hasRolledAhead && tries.hasRolledBack;
    auto isManoeuvring = hasRolled && (bumper->HasRoom(1, Room) || bumper->HasRoom(-1, Room));
    return !isManoeuvring || tried > Patience * Longer;
}

void TowTruck::Tow() {
    constexpr float Drop = 0.3f;  // metres above the road
    auto& vehicle = Owner();
    auto spots = FindRoads(vehicle.Position());
    if (spots.empty()) spots = FindGround(vehicle);
    auto free = std::ranges::find_if(spots, [&](auto& spot) { return IsFree(spot, vehicle); });
    auto spot = FacingTheGoal(free == spots.end() ? spots.front() : *free, spots, vehicle);
    vehicle.SetPosition(spot.at + Vector3{0, Drop, 0});
    vehicle.SetRotation(Quaternion::LookAlong(spot.way));
    auto body = Find<Body>();
    body->SetVelocity({});
    body->SetTurning({});
    if (!IsPlayerIn(vehicle)) return;
    if (auto camera = CameraFollow::Ins->Get()) camera->Cut();
    // Tell the player that his vehicle was towed, or he would wonder why he is somewhere else.
    Remark::Make("towed");
}

/// Notes that a vehicle touches deep water. Ignores the sensor in front of a vehicle on dry land: when its
/// nose dips, the sensor reaches below the street, where this zone continues.
void DeepWater::OnInside(Collider& other) {
    auto truck = other.Owner().FindUpward<TowTruck>();
    auto place = truck ? truck->Owner().Position() : Vector3{};
    if (truck && (!other.isZone || place.y < City::WaterAt(place))) truck->isInDeepWater = true;
}

void RegisterTowTruck(TypeRegistry& types) {
    AddComponent<TowTruck>(types, "Game.TowTruck");
    AddComponent<DeepWater>(types, "Game.DeepWater");
}

}  // namespace Game
