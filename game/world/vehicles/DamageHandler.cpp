#include "game/world/vehicles/DamageHandler.h"

#include <algorithm>

#include "game/world/people/Health.h"
#include "game/world/vehicles/Dent.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/core/Clock.h"
#include "platform/physics/Body.h"
#include "platform/physics/Physics.h"
#include "platform/render/MeshView.h"

namespace Game {

namespace {

bool Has(const std::vector<std::string>& tags, const std::string& tag) {
    return std::ranges::find(tags, tag) != tags.end();
}

}  // namespace

void DamageHandler::Describe(TypeBuilder<DamageHandler>& type) {
    type.Field<&DamageHandler::collisionIgnoreTags>()
        .Field<&DamageHandler::collisionTimeout>()
        .Field<&DamageHandler::damageIntensity>()
        .Field<&DamageHandler::decelerationThreshold>()
        .Field<&DamageHandler::deformationIgnoreTags>()
        .Field<&DamageHandler::deformationRadius>()
        .Field<&DamageHandler::deformationRandomness>()
        .Field<&DamageHandler::deformationStrength>()
        .Field<&DamageHandler::deformationVerticesPerFrame>()
        .Field<&DamageHandler::meshDeform>()
        .Field<&DamageHandler::visualOnly>()
        .Method("Repair", &DamageHandler::Repair);
}

void DamageHandler::OnCreate() {
    _rigidbody = Find<Body>();
    for (auto view : Owner().FindAllBelow<MeshView>()) {
        auto isSelected =
            std::ranges::any_of(collisionIgnoreTags, [&](auto& tag) { return view->Owner().Tag() != tag; });
        if (!isSelected) continue;
        _deformableMeshFilters.emplace_back(view);
        _originalMeshes.push_back(view->Shown());
    }
}

/// Returns false if the vehicle only slid along a wall, drove over a kerb, or knocked over a thing or a
/// person. If these counted, they would dent the vehicle, and the wall that it hits right after would not,
/// see `collisionTimeout`.
bool DamageHandler::IsCrash(const Hit& collision) const {
    constexpr float Below = 0.7f;  // upward part of the normal of something below the vehicle
    if (collision.other) {
        auto& other = collision.other->Owner();
        if (other.Layer() == Layers::ByName("Loose") || other.FindUpward<Health>()) return false;
    }
    auto isTouch = [&](auto& point) {
        auto isBelow = (Owner().Rotation().Inverse() * point.normal).y > Below;
        return isBelow || Dot(collision.speed, point.normal) * 100 <= decelerationThreshold;
    };
    return collision.pointCount == 0 || !std::ranges::all_of(collision.Points(), isTouch);
}

void DamageHandler::HandleCollision(const Hit& collision) {
    auto now = Clock::Current().RealTime();
    if (!IsEnabled() || (lastCollisionTime >= 0 && now < lastCollisionTime + collisionTimeout)) return;
    auto deceleration = collision.speed.Length() * 100;
    if (deceleration <= decelerationThreshold || !IsCrash(collision) || !Enqueue(collision, deceleration))
        return;
    lastCollision = collision;
    lastCollisionTime = now;
}

bool DamageHandler::Enqueue(const Hit& collision, float accelerationMagnitude) {
    if (collision.other && Has(collisionIgnoreTags, collision.other->Owner().Tag())) return false;
    if (!visualOnly && damageIntensity > 0 && _rigidbody) {
        damageIntensity = std::clamp(damageIntensity, 0.0f, 0.99f);
        auto force = std::abs(collision.impulse) / (Clock::FixedStep() * _rigidbody->Mass() * 10);
        Damage = std::clamp(Damage + damageIntensity * force * 0.005f, 0.0f, 1.0f);
    }
    if (meshDeform) {
        auto& event = _collisionEvents.emplace_back(PlanDents(collision, accelerationMagnitude));
        dents.insert(dents.end(), event.dents.begin(), event.dents.end());
    }
    return true;
}

/// Returns a place in the world where the two colliders touch, as near as possible to the middle of the
/// vehicle's side. When the vehicle hits a wall, the points of the collision are only corners of the area
/// that touches, often at a wheel or below the bumper, where a dent is hardly visible.
Vector3 DamageHandler::MiddleOfTouch(const Hit& collision) {
    // The middle is at this share of the collider's height: above bumpers and sills, below the windows.
    constexpr float Height = 0.75f;
    constexpr float Near = 0.1f;  // metres from the place within which both colliders must be
    // Upward or downward part of the normal when the vehicle lands on its roof. A dent in the roof's middle
    // would reach the heads of the people inside.
    constexpr float Roof = 0.7f;
    auto& [corner, normal] = collision.points[0];
    if (!collision.mine || !collision.other) return corner;
    auto& side = *collision.mine;
    if (std::abs((side.Owner().Rotation().Inverse() * normal).y) > Roof) return corner;
    auto way =
        side.Owner().ToWorld().Apply(side.center + Vector3{0, (Height - 0.5f) * side.size.y, 0}) - corner;
    way = way - normal * Dot(way, normal);
    for (auto share : {1.0f, 0.75f, 0.5f, 0.25f}) {
        auto place = corner + way * share;
        auto there = Physics::Current().Within(place, Near);
        auto isThere = [&](auto& collider) {
            return std::ranges::find(there, collider.Get()) != there.end();
        };
        if (isThere(collision.mine) && isThere(collision.other)) return place;
    }
    return corner;
}

/// Finds out where the collision dents the vehicle. This can't wait until the meshes are dented, because the
/// vehicle bounces off.
DamageHandler::VehicleCollision DamageHandler::PlanDents(const Hit& collision,
                                                         float accelerationMagnitude) const {
    auto toVehicle = Owner().ToWorld().Inverse();
    auto turn = Owner().Rotation().Inverse();
    VehicleCollision event{collision, accelerationMagnitude, {}, {}, FindRigid(toVehicle)};
    // Dents start from the undented meshes. Otherwise each crash at the same place would go deeper.
    std::vector<Dent::Part> parts;
    for (size_t i = 0; i < _deformableMeshFilters.size(); ++i) {
        auto& view = _deformableMeshFilters[i];
        if (!view || Has(deformationIgnoreTags, view->Owner().Tag())) continue;
        if (!view->Shown()->skin.empty()) continue;  // somebody who sits in the vehicle
        event.deformationQueue.push_back(view);
        parts.push_back({*_originalMeshes[i], toVehicle * view->Owner().ToWorld()});
    }
    constexpr float Smallest = 0.35f;  // metres; a smaller dent is hardly visible from a few metres away
    auto depth = std::clamp(accelerationMagnitude * deformationStrength / 2000, 0.0f, deformationRadius);
    auto radius = std::max(depth, Smallest);
    for (auto& [corner, normal] : collision.Points()) {
        auto place = event.dents.empty() ? MiddleOfTouch(collision) : corner;
        // The place is on a collider. These are smaller than the bodywork, and at high speed they reach deep
        // into each other.
        event.dents.push_back({toVehicle.Apply(place), turn * normal, depth, radius, deformationRandomness});
        event.dents.back().MoveToSurface(parts, event.rigid);
    }
    // Reduce the depth by what earlier dents have already pushed in there. Otherwise each bump into the same
    // wall would make the dent deeper.
    constexpr float Least = 0.01f;  // metres; shallower dents are left out
    std::erase_if(event.dents, [&](Dent& dent) {
        for (auto& earlier : dents) dent.depth -= earlier.DepthAt(dent.middle, dent.inwards);
        return dent.depth < Least;
    });
    return event;
}

/// Lists what a dent must leave alone: the wheels, and room for people on the seats.
std::vector<Bounds> DamageHandler::FindRigid(const Matrix4& toVehicle) const {
    constexpr float Play = 0.05f;  // metres between a wheel and the bodywork
    std::vector<Bounds> rigid;
    for (auto view : Owner().FindAllBelow<MeshView>()) {
        if (!Has(deformationIgnoreTags, view->Owner().Tag())) continue;
        auto wheel = view->Around().Transformed(toVehicle);
        rigid.push_back({wheel.center, wheel.radius + Play});
    }
    auto seats = Find<VehicleSync>();
    if (!seats) return rigid;
    constexpr Vector3 Belly{0, 0.2f, 0.1f};  // metres from the seat
    constexpr float Girth = 0.35f;           // metres from the belly to the elbows
    for (auto& seat : seats->_seats) {
        if (seat.SeatPoint) rigid.push_back({toVehicle.Apply(seat.SeatPoint->Position()) + Belly, Girth});
    }
    return rigid;
}

void DamageHandler::OnFrame() {
    while (!_collisionEvents.empty() && _collisionEvents.front().deformationQueue.empty())
        _collisionEvents.pop_front();
    if (_collisionEvents.empty()) return;
    auto& event = _collisionEvents.front();
    for (size_t vertices = 0; !event.deformationQueue.empty() &&
                              vertices < static_cast<size_t>(std::max(deformationVerticesPerFrame, 0));) {
        auto view = event.deformationQueue.front();
        event.deformationQueue.pop_front();
        if (!view) continue;
        vertices += view->Shown()->vertices.size();
        MeshDeform(event, *view);
    }
}

void DamageHandler::MeshDeform(const VehicleCollision& collisionEvent, MeshView& deformableMeshFilter) {
    auto toVehicle = Owner().ToWorld().Inverse() * deformableMeshFilter.Owner().ToWorld();
    auto around = deformableMeshFilter.Shown()->Around().Transformed(toVehicle);
    for (auto& dent : collisionEvent.dents) {
        if ((around.center - dent.middle).Length() < around.radius + dent.radius)
            dent.Apply(deformableMeshFilter.OwnMesh(), toVehicle, collisionEvent.rigid);
    }
}

void DamageHandler::Repair() {
    _collisionEvents.clear();  // or their dents would appear after the repair
    dents.clear();
    // Show the original meshes again. They never change: the next dent is made in a new copy.
    for (size_t i = 0; meshDeform && i < _deformableMeshFilters.size(); ++i) {
        if (_deformableMeshFilters[i]) _deformableMeshFilters[i]->mesh = _originalMeshes[i];
    }
    Damage = 0;
}

void RegisterDamageHandler(TypeRegistry& types) { AddComponent<DamageHandler>(types, "Game.DamageHandler"); }

}  // namespace Game
