#include "game/world/bots/TrafficController.h"

#include <algorithm>

#include "game/base/GameState.h"
#include "game/base/Pick.h"
#include "game/base/Smoothing.h"
#include "game/world/bots/CityCrowd.h"
#include "game/world/bots/TrafficCar.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/audio/Audio.h"
#include "platform/core/Random.h"
#include "platform/physics/Physics.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

/// Whether cars on these two lanes of a junction may collide. Cars that come from the same road can't
/// collide: they follow each other.
bool DoMeet(const CityLane& one, const CityLane& other) {
    // Metres. Lanes that start less than `SameRoad` apart come from the same road. Cars on two lanes may
    // collide where the lanes are less than `Width` apart.
    constexpr float SameRoad = 2, Width = 3;
    if ((one.points.front() - other.points.front()).Length() < SameRoad) return false;
    return std::ranges::any_of(one.points, [&](auto& a) {
        return std::ranges::any_of(other.points, [&](auto& b) { return (a - b).Length() < Width; });
    });
}

}  // namespace

void TrafficController::Describe(TypeBuilder<TrafficController>& type) {
    type.Field<&TrafficController::lanes>()
        .Field<&TrafficController::vehicles>()
        .Field<&TrafficController::count>()
        .Field<&TrafficController::poolSize>()
        .Field<&TrafficController::nearest>()
        .Field<&TrafficController::farthest>();
}

void TrafficController::OnCreate() { Instance = this; }

int32_t TrafficController::After(int32_t lane) const {
    auto next = Lane(lane).next;
    if (next.size() > 1) {  // leave out lanes that only lead back to this one: the car would drive in circles
        std::erase_if(next, [&](auto each) {
            return each >= 0 && each < std::ssize(Lanes()) && Lane(each).next == std::vector{lane};
        });
    }
    if (next.empty()) return -1;
    auto drawn = Pick(next);
    return drawn >= 0 && drawn < std::ssize(Lanes()) && !Lane(drawn).points.empty() ? drawn : -1;
}

void TrafficController::OnStart() { Fill(); }

void TrafficController::Fill() {
    // Least distance from the player, in metres. Cars may appear in his view, because he has only just
    // arrived.
    constexpr float Least = 15;
    constexpr int Tries = 4;
    for (int i = 0; i < count * Tries && std::ssize(driving) < count; ++i) Place(Center(), Least);
    lastCenter = Center();
}

Vector3 TrafficController::Center() const {
    auto player = Player::Instance->Get();
    return player ? player->Owner().Position() : Owner().Position();
}

void TrafficController::OnFrame() {
    // `Between` is the time between two checks, in seconds. If the player moves further than `Jump` metres in
    // that time, he has respawned, for example: then fill the streets around him at once.
    constexpr float Between = 0.25f, Jump = 30;
    RunEngines();
    auto center = Center();
    auto isJump = (center - lastCenter).Length() > Jump;
    untilLook -= World().Time().Delta();
    if (untilLook > 0 && !isJump) return;
    untilLook = Between;
    Collect(center);
    CollectTaken(center);
    if (isJump) Fill();
    lastCenter = center;
    if (std::ssize(driving) < count) Place(center, nearest);
    ChooseHeard();
}

/// Chooses the cars whose engines are heard: only the nearest few, because more would sound like a single
/// hum.
void TrafficController::ChooseHeard() {
    constexpr size_t Most = 4;
    constexpr float Reach = 60;  // metres from the listener at which an engine can be heard
    auto& ears = Audio::Current().listener.position;
    std::vector<std::pair<float, TrafficCar*>> near;
    for (auto& car : driving) {
        auto distance = car ? (car->Owner().Position() - ears).Length() : Reach;
        if (distance < Reach) near.emplace_back(distance, car.Get());
    }
    std::ranges::sort(near);
    near.resize(std::min(near.size(), Most));
    for (auto& engine : heard) {
        engine.isWanted =
            std::erase_if(near, [&](auto& each) { return each.second == engine.car.Get(); }) > 0;
    }
    for (auto& [distance, car] : near) heard.push_back({car});
}

void TrafficController::RunEngines() {
    constexpr float Quickness = 2;  // change of the loudness per second
    auto change = Quickness * World().Time().UnscaledDelta();
    std::erase_if(heard, [&](Engine& engine) {
        if (!engine.car || !engine.car->IsDriving()) return true;
        auto isOn = engine.isWanted && !GameState::IsGamePaused;
        engine.loudness = MoveTowards(engine.loudness, isOn ? 1.0f : 0.0f, change);
        engine.car->RunEngine(engine.loudness);
        return !engine.isWanted && engine.loudness == 0;
    });
}

void TrafficController::Collect(const Vector3& center) {
    constexpr float OutOfSight = 50;
    for (auto& car : std::vector(driving)) {
        if (!car || !car->IsDriving()) continue;
        auto distance = (car->Owner().Position() - center).Length();
        auto isGone = car->IsLost() && (distance > OutOfSight || !car->IsSeen());
        if (distance > farthest || isGone) car->MoveToPool();
    }
    std::erase_if(driving, [](auto& car) { return !car || !car->IsDriving(); });
}

bool TrafficController::IsFreeToCross(int32_t lane, const TrafficCar& by) const {
    return std::ranges::none_of(driving, [&](auto& car) {
        auto other = car && car.Get() != &by && !car->IsOverturned() ? car->Crossing() : -1;
        return other >= 0 && Lane(other).junction == Lane(lane).junction && DoMeet(Lane(other), Lane(lane));
    });
}

bool TrafficController::CanLeave(int32_t lane) const {
    // Metres behind the junction. No car may stand within `Room`, and no oncoming car may overtake within
    // `RoomToOvertake`.
    constexpr float Room = 10, RoomToOvertake = 25;
    constexpr float Standing = 0.5f;  // m/s
    auto& [points, next, speed, junction, phase] = Lane(lane);
    auto way = points.back() - points[points.size() - 2];
    return std::ranges::none_of(driving, [&](auto& car) {
        if (!car || car->IsOverturned()) return false;
        auto off = car->Owner().Position() - points.back();
        auto isOncoming = Dot(off, way) > 0 && Dot(car->Owner().Rotation() * Vector3{0, 0, 1}, way) < 0;
        if (isOncoming && car->NeedsOtherSide()) return off.Length() < RoomToOvertake;
        auto isStanding = off.Length() < Room && car->Velocity().Length() < Standing;
        return isStanding && std::ranges::find(next, car->Crossing()) != next.end();
    });
}

bool TrafficController::IsEntered(const Vector3& street) const {
    constexpr float Width = 6;  // metres
    return std::ranges::any_of(driving, [&](auto& car) {
        auto by = car && !car->IsOverturned() ? car->Crossing() : -1;
        return by >= 0 && Lane(by).junction >= 0 && (Lane(by).points.back() - street).Length() < Width;
    });
}

void TrafficController::Pool(TrafficCar& car) {
    car.Owner().SetActive(false);
    std::erase_if(driving, [&](auto& each) { return each.Get() == &car; });
    if (std::ranges::find(pool, &car, &WeakRef<TrafficCar>::Get) == pool.end()) pool.emplace_back(&car);
}

void TrafficController::Stop() {
    if (holders++ > 0) return;
    for (auto& car : std::vector(driving)) {
        if (car && car->IsDriving()) car->MoveToPool();
    }
    SetEnabled(false);
}

void TrafficController::Resume() {
    if (--holders > 0) return;
    SetEnabled(true);
    // Otherwise OnFrame() would take the player's way since Stop() for a jump, and place cars in his view.
    lastCenter = Center();
}

void TrafficController::NoteTaken(VehicleSync& vehicle) { taken.emplace_back(&vehicle); }

void TrafficController::CollectTaken(const Vector3& center) {
    constexpr size_t Kept = 8;
    std::erase_if(taken, [](auto& vehicle) { return !vehicle; });
    if (taken.size() <= Kept) return;
    auto isLeft = [&](const WeakRef<VehicleSync>& vehicle) {
        return (vehicle->Owner().Position() - center).Length() > farthest &&
               std::ranges::none_of(vehicle->_seats, [](auto& seat) { return !!seat.Player(); });
    };
    auto oldest = std::ranges::find_if(taken, isLeft);
    if (oldest != taken.end()) (*oldest)->Owner().Destroy();
}

/// Puts a car at a random place, at least `least` metres from `center`. Unless `least` is smaller than
/// `nearest`, the place is out of the player's view or far away. Returns false if no such place or no car was
/// found.
bool TrafficController::Place(const Vector3& center, float least) {
    constexpr int Tries = 30;
    constexpr float Unnoticed = 120;  // metres from which nobody notices that a car appears
    auto& chance = Random::Current();
    for (int i = 0; i < Tries && !Lanes().empty(); ++i) {
        auto lane = chance.Range(0, static_cast<int>(Lanes().size()));
        auto& points = Lane(lane).points;
        if (points.size() < 2 || Lane(lane).junction >= 0) continue;
        auto point = static_cast<size_t>(chance.Range(0, static_cast<int>(points.size()) - 1));
        auto distance = (points[point] - center).Length();
        if (distance < least || distance > farthest * 0.9f || !IsFree(points[point])) continue;
        if (least >= nearest && distance < Unnoticed && CityCrowd::IsSeen(points[point])) continue;
        auto car = Take();
        if (!car) return false;
        car->Drive(*this, lane, point);
        driving.emplace_back(car);
        return true;
    }
    return false;
}

bool TrafficController::IsFree(const Vector3& place) const {
    // Metres. Nothing that can move may be closer than `Radius`, measured from a point `Above` the road.
    // Other traffic cars must be at least `Apart` away, so that the cars spread over more roads.
    constexpr float Radius = 6, Above = 1, Apart = 14;
    auto isNear = [&](auto& car) { return car && (car->Owner().Position() - place).Length() < Apart; };
    if (std::ranges::any_of(driving, isNear)) return false;
    auto here = Physics::Current().Within(place + Vector3{0, Above, 0}, Radius);
    return std::ranges::none_of(here, [](Collider* each) { return each->AttachedTo() != nullptr; });
}

TrafficCar* TrafficController::Take() {
    std::erase_if(pool, [](auto& car) { return !car; });
    if (!pool.empty()) {  // take a random car, or the cars would always come in the same order
        auto at = static_cast<size_t>(Random::Current().Range(0, static_cast<int>(pool.size())));
        auto car = pool[at].Get();
        pool.erase(pool.begin() + static_cast<ptrdiff_t>(at));
        return car;
    }
    auto original = vehicles.empty() ? nullptr : vehicles[made % vehicles.size()].Get();
    if (!original) return nullptr;
    ++made;
    auto object = World().Copy(*original, &Owner());
    object->SetName(original->Name());
    return object->Find<TrafficCar>();
}

void RegisterTrafficController(TypeRegistry& types) {
    AddComponent<TrafficController>(types, "Game.TrafficController");
}

}  // namespace Game
