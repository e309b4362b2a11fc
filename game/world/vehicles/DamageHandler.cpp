#include "game/world/vehicles/DamageHandler.h"

#include <algorithm>

#include "platform/core/Clock.h"
#include "platform/core/Random.h"
#include "platform/physics/Body.h"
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

void DamageHandler::HandleCollision(const Hit& collision) {
    auto now = Clock::Current().RealTime();
    if (!IsEnabled() || (lastCollisionTime >= 0 && now < lastCollisionTime + collisionTimeout)) return;
    auto deceleration = collision.speed.Length() * 100;
    if (deceleration <= decelerationThreshold || !Enqueue(collision, deceleration)) return;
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
    if (!meshDeform) return true;
    VehicleCollision event{collision, accelerationMagnitude, {}};
    for (auto& view : _deformableMeshFilters) {
        if (view && !Has(deformationIgnoreTags, view->Owner().Tag())) event.deformationQueue.push_back(view);
    }
    _collisionEvents.push_back(std::move(event));
    return true;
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
    auto depth = std::clamp(collisionEvent.decelerationMagnitude * deformationStrength / 2000, 0.0f,
                            deformationRadius);
    auto& toWorld = deformableMeshFilter.Owner().ToWorld();
    auto toLocal = toWorld.Inverse();
    auto rotation = deformableMeshFilter.Owner().Rotation().Inverse();
    Mesh* own = nullptr;
    for (auto& point : collisionEvent.collision.Points()) {
        // Vehicles are hardly scaled, so lengths are the same in the mesh's space.
        auto place = toLocal.Apply(point.place);
        auto normal = rotation * point.normal;
        for (size_t v = 0; v < deformableMeshFilter.Shown()->vertices.size(); ++v) {
            auto distance = (place - deformableMeshFilter.Shown()->vertices[v].position).Length();
            if (distance * (1 - deformationRandomness) >= depth) continue;
            distance *= Random::Current().Range(1 - deformationRandomness, 1 + deformationRandomness);
            if (distance >= depth) continue;
            if (!own) own = &deformableMeshFilter.OwnMesh();
            own->vertices[v].position = own->vertices[v].position + normal * (depth - distance);
        }
    }
    if (!own) return;
    own->SmoothNormals();
    ++own->version;
}

void DamageHandler::Repair() {
    // Show the original meshes again. They never change: the next dent is made in a new copy.
    for (size_t i = 0; meshDeform && i < _deformableMeshFilters.size(); ++i) {
        if (_deformableMeshFilters[i]) _deformableMeshFilters[i]->mesh = _originalMeshes[i];
    }
    Damage = 0;
}

void RegisterDamageHandler(TypeRegistry& types) { AddComponent<DamageHandler>(types, "Game.DamageHandler"); }

}  // namespace Game
