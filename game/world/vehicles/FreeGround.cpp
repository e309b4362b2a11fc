#include "game/world/vehicles/FreeGround.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <cmath>
#include <queue>

#include "game/base/Listed.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "platform/models/ModelView.h"
#include "platform/physics/Physics.h"

namespace Game {

namespace {

/// Looks for free ground. Ignores the person himself and the vehicle, which may be null.
struct Search {
    const SceneObject& person;
    const SceneObject* vehicle;

    bool Sees(const Collider& collider) const {
        auto& owner = collider.Owner();
        return !owner.IsBelow(person) && !(vehicle && owner.IsBelow(*vehicle));
    }
    std::optional<Vector3> Ground(const Vector3& place) const {
        constexpr float Above = 1, Below = 4;
        auto hits = Physics::Current().CastAll({place + Vector3{0, Above, 0}, {0, -1, 0}, Above + Below});
        std::optional<RayHit> nearest;
        for (auto& hit : hits) {
            if (Sees(*hit.collider) && (!nearest || hit.distance < nearest->distance)) nearest = hit;
        }
        return nearest ? std::optional(nearest->point) : std::nullopt;
    }
    bool IsFree(const Vector3& ground) const {
        constexpr float Height = 1.8f, Kerb = 0.3f;
        auto middle = ground + Vector3{0, (Height + Kerb) / 2, 0};
        auto inTheWay = Physics::Current().WithinBox(middle, {Width, Height - Kerb, Width}, {});
        return std::ranges::none_of(inTheWay, [&](Collider* each) { return Sees(*each); });
    }
    bool LeadsAway(const Vector3& start) const;
    /// Whether neither a wall nor a slope is between the place and the vehicle.
    bool CanGetTo(const Vector3& ground) const {
        if (!vehicle) return true;
        constexpr Vector3 Chest{0, 1, 0};
        auto from = vehicle->Position() + Chest;
        auto way = ground + Chest - from;
        auto hits = Physics::Current().CastAll({from, Normalized(way), way.Length()});
        return std::ranges::none_of(hits, [&](const RayHit& hit) { return Sees(*hit.collider); });
    }

    /// Metres; the width of a person, and of the squares in LeadsAway().
    static constexpr float Width = 0.5f;
};

/// Whether a person can walk away from this place. He may be shut in, for example in a broken house with the
/// vehicle in its only gap. Checks the outermost squares first: on open ground, the search then goes straight
/// outwards and ends soon.
bool Search::LeadsAway(const Vector3& start) const {
    // If he can get this many squares away, he isn't shut in: no house is so long.
    constexpr int Away = 34, Side = 2 * Away + 1;
    // Metres; the largest difference in height between neighbouring squares that he can step over.
    constexpr float Step = 0.5f;
    constexpr int Roomy = 600;  // if he can reach this many squares, he isn't shut in: no house has so many
    struct Square {
        int x, z;
        float height;
        int Out() const { return x * x + z * z; }
        bool operator<(const Square& other) const { return Out() < other.Out(); }
    };
    Search others{person, nullptr};  // here the vehicle is an obstacle, too: the person can't walk through it
    std::bitset<Side * Side> seen;
    std::priority_queue<Square> open;
    open.push({0, 0, start.y});
    for (int passed = 0; !open.empty(); ++passed) {
        auto at = open.top();
        open.pop();
        if (at.Out() >= Away * Away || passed > Roomy) return true;
        for (auto [x, z] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}}) {
            x += at.x, z += at.z;
            auto index = (z + Away) * Side + x + Away;
            if (seen[index]) continue;
            seen[index] = true;
            auto ground = others.Ground({start.x + static_cast<float>(x) * Width, at.height,
                                         start.z + static_cast<float>(z) * Width});
            if (ground && std::abs(ground->y - at.height) < Step && others.IsFree(*ground))
                open.push({x, z, ground->y});
        }
    }
    return false;
}

/// The nearest place around the vehicle from which a person can walk away. A wall may stand between the
/// vehicle and this place.
std::optional<Vector3> FindOpenGround(const Search& search, const SceneObject& vehicle) {
    constexpr int Directions = 8;
    // In metres. The search goes from `Nearest` to `Farthest` in steps of `Further`. It leaves out ground
    // that is higher or lower than the vehicle by `Storey` or more.
    constexpr float Nearest = 4, Farthest = 14, Further = 1.5f, Storey = 1.5f;
    auto middle = vehicle.Position();
    for (auto away = Nearest; away <= Farthest; away += Further) {
        for (int i = 0; i < Directions; ++i) {
            auto way = Quaternion::AngleAxis(360.0f / Directions * static_cast<float>(i), {0, 1, 0}) *
                       Vector3{0, 0, away};
            auto ground = search.Ground(middle + way);
            auto isLevel = ground && std::abs(ground->y - middle.y) < Storey;
            if (isLevel && search.IsFree(*ground) && search.LeadsAway(*ground)) return ground;
        }
    }
    return std::nullopt;
}

void PutUpright(SceneObject& person, const Vector3& place, const Quaternion& rotation) {
    person.SetPosition(place);
    person.SetRotation(Quaternion::FromEuler({0, rotation.ToEuler().y, 0}));
}

}  // namespace

void StandOnFreeGround(SceneObject& person, const SceneObject& point, const SceneObject* vehicle) {
    Search search{person, vehicle};
    auto wanted = point.Position();
    std::array places{wanted, wanted, wanted, wanted};
    if (vehicle) {
        constexpr float ToTheEnds = 3.5f;
        auto aside = vehicle->ToWorld().Inverse().Apply(wanted);
        places[1] = vehicle->ToWorld().Apply({-aside.x, aside.y, aside.z});
        places[2] = vehicle->ToWorld().Apply({0, aside.y, -ToTheEnds});
        places[3] = vehicle->ToWorld().Apply({0, aside.y, ToTheEnds});
    }
    std::optional<Vector3> free;
    for (auto& place : places) {
        auto ground = search.Ground(place);
        if (!ground || !search.IsFree(*ground) || !search.CanGetTo(*ground)) continue;
        if (!vehicle || search.LeadsAway(*ground)) return PutUpright(person, *ground, point.Rotation());
        if (!free) free = ground;
    }
    if (auto open = vehicle ? FindOpenGround(search, *vehicle) : std::nullopt) free = open;
    if (free) return PutUpright(person, *free, point.Rotation());
    constexpr float Roof = 2;
    auto isShutIn = vehicle && search.Ground(wanted);
    PutUpright(person, isShutIn ? vehicle->Position() + Vector3{0, Roof, 0} : wanted, point.Rotation());
}

/// Whether somebody else in handcuffs stands at this place. His colliders are off, so no other search finds
/// him.
static bool IsPrisonerAt(const Vector3& place, const SceneObject& person) {
    constexpr float Apart = 0.7f;
    return std::ranges::any_of(Listed<PlayerInteraction>::Active(), [&](auto other) {
        return other->isHandcuffed && &other->Owner() != &person &&
               (other->Owner().Position() - place).Length() < Apart;
    });
}

void StandBefore(SceneObject& person, SceneObject& other) {
    constexpr Vector3 ArmsLength{0, 0, 0.55f};
    constexpr float Step = 0.5f;
    Search search{person, &other};
    auto place = other.Position();
    auto isLeft = Dot(other.Rotation() * Vector3{1, 0, 0}, person.Position() - place) < 0;
    for (auto turn : {0.0f, 90.0f, -90.0f, 180.0f}) {
        auto rotation = Quaternion::AngleAxis(isLeft ? -turn : turn, {0, 1, 0}) * other.Rotation();
        auto ground = search.Ground(place + rotation * ArmsLength);
        if (!ground || std::abs(ground->y - place.y) >= Step) continue;
        if (!search.IsFree(*ground) || IsPrisonerAt(*ground, person)) continue;
        other.SetRotation(rotation);
        return PutUpright(person, *ground, rotation);
    }
    PutUpright(person, place, other.Rotation());
}

void StandWhereHeLies(SceneObject& person) {
    auto figure = person.FindBelow<ModelView>();
    auto hips = figure ? figure->Part("hips") : nullptr;
    if (!hips) return;
    auto ground = Search{person, nullptr}.Ground(hips->Position());
    PutUpright(person, ground.value_or(hips->Position()), person.Rotation());
}

}  // namespace Game
