#include "game/world/vehicles/FreeGround.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "platform/models/ModelView.h"
#include "platform/physics/Physics.h"

namespace Game {

namespace {

/// Looks for ground, with eyes for all but the person and the vehicle.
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
        constexpr float Height = 1.8f, Width = 0.5f, Kerb = 0.3f;
        auto middle = ground + Vector3{0, (Height + Kerb) / 2, 0};
        auto inTheWay = Physics::Current().WithinBox(middle, {Width, Height - Kerb, Width}, {});
        return std::ranges::none_of(inTheWay, [&](Collider* each) { return Sees(*each); }) &&
               CanGetTo(middle);
    }
    /// No wall stands between it and the vehicle.
    bool CanGetTo(const Vector3& place) const {
        if (!vehicle) return true;
        auto from = vehicle->Position();
        from.y = place.y;
        auto way = place - from;
        auto hits = Physics::Current().CastAll({from, Normalized(way), way.Length()});
        return std::ranges::none_of(hits, [&](const RayHit& hit) { return Sees(*hit.collider); });
    }
};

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
    for (auto& place : places) {
        auto ground = search.Ground(place);
        if (!ground || !search.IsFree(*ground)) continue;
        PutUpright(person, *ground, point.Rotation());
        return;
    }
    constexpr float Roof = 2;
    auto isShutIn = vehicle && search.Ground(wanted);
    PutUpright(person, isShutIn ? vehicle->Position() + Vector3{0, Roof, 0} : wanted, point.Rotation());
}

void StandBefore(SceneObject& person, const SceneObject& other) {
    constexpr Vector3 ArmsLength{0, 0, 0.55f};
    constexpr float Step = 0.5f;
    Search search{person, &other};
    auto place = other.Position();
    auto ground = search.Ground(place + other.Rotation() * ArmsLength);
    auto isThere = ground && std::abs(ground->y - place.y) < Step && search.IsFree(*ground);
    PutUpright(person, isThere ? *ground : place, other.Rotation());
}

void StandWhereHeLies(SceneObject& person) {
    auto figure = person.FindBelow<ModelView>();
    auto hips = figure ? figure->Part("hips") : nullptr;
    if (!hips) return;
    auto ground = Search{person, nullptr}.Ground(hips->Position());
    PutUpright(person, ground.value_or(hips->Position()), person.Rotation());
}

}  // namespace Game
