#include "game/world/vehicles/VehicleMeshesDeformation.h"

#include "game/base/LayerMasks.h"
#include "platform/core/Clock.h"
#include "platform/render/MeshView.h"
#include "platform/scene/World.h"

namespace Game {

void VehicleMeshesDeformation::Describe(TypeBuilder<VehicleMeshesDeformation>& type) {
    using Dents = VehicleMeshesDeformation;
    type.Field<&Dents::UseMeshesDeformation>()
        .Field<&Dents::meshFilters>()
        .Field<&Dents::colliders>()
        .Field<&Dents::impactDamage>()
        .Field<&Dents::deformationRadius>()
        .Field<&Dents::maxDeformation>()
        .Field<&Dents::minVelocity>()
        .Field<&Dents::delayTimeDeform>()
        .Field<&Dents::minVertsDistanceToRestore>()
        .Field<&Dents::vertsRestoreSpeed>()
        .Field<&Dents::collideLayers>()
        .Method("Repair", &Dents::Repair);
}

void VehicleMeshesDeformation::OnStart() {
    if (!UseMeshesDeformation) {
        for (auto& collider : colliders) {
            if (collider) collider->SetEnabled(false);
        }
        return;
    }
    originalVertices.resize(meshFilters.size());
    for (size_t i = 0; i < meshFilters.size(); ++i) {
        if (!meshFilters[i]) continue;
        for (auto& vertex : meshFilters[i]->Shown()->vertices) originalVertices[i].push_back(vertex.position);
    }
}

void VehicleMeshesDeformation::OnHit(const Hit& hit) {
    constexpr float Softness = 0.02f;
    auto now = World().Time().Time();
    if (!UseMeshesDeformation || !hit.other || hit.pointCount == 0 || originalVertices.empty()) return;
    auto isFelt = IsOn(collideLayers, hit.other->Owner());
    if (!isFelt || now <= nextTimeDeform || hit.speed.Length() <= minVelocity) return;
    isRepaired = false;
    for (size_t i = 0; i < meshFilters.size(); ++i) {
        if (meshFilters[i])
            DeformationMesh(*meshFilters[i], meshFilters[i]->Owner(), hit.points[0].place,
                            hit.speed * Softness, i);
    }
    nextTimeDeform = now + delayTimeDeform;
}

void VehicleMeshesDeformation::DeformationMesh(MeshView& mesh, const SceneObject& localTransform,
                                               const Vector3& contactPoint, const Vector3& contactVelocity,
                                               size_t i) {
    auto place = localTransform.ToWorld().Inverse().Apply(contactPoint);
    auto push = localTransform.Rotation().Inverse() * contactVelocity;
    auto& original = originalVertices[i];
    auto isNear = [&](const MeshVertex& vertex) {
        return (place - vertex.position).Length() <= deformationRadius;
    };
    if (std::ranges::none_of(mesh.Shown()->vertices, isNear))
        return;  // don't copy the mesh if nothing in it changes
    auto& vertices = mesh.OwnMesh().vertices;
    for (size_t v = 0; v < std::min(vertices.size(), original.size()); ++v) {
        if (!isNear(vertices[v])) continue;
        auto& at = vertices[v].position;
        at = at + push * ((deformationRadius - (place - at).Length()) * impactDamage);
        auto moved = at - original[v];
        if (moved.Length() > maxDeformation) at = original[v] + Normalized(moved) * maxDeformation;
    }
    MeshChanged(mesh, i);
}

void VehicleMeshesDeformation::MeshChanged(MeshView& view, size_t i) {
    auto& mesh = view.OwnMesh();
    mesh.SmoothNormals();
    ++mesh.version;
    auto collider = i < colliders.size() ? colliders[i].Get() : nullptr;
    if (!collider) return;
    collider->mesh = view.Shown();
    collider->Reshape();
}

void VehicleMeshesDeformation::Repair() {
    if (UseMeshesDeformation) isRepairing = true;
}

void VehicleMeshesDeformation::OnFrame() {
    if (UseMeshesDeformation && isRepairing && !isRepaired) RestoreMesh();
}

void VehicleMeshesDeformation::RestoreMesh() {
    isRepaired = true;
    auto share = std::min(Clock::Current().Delta() * vertsRestoreSpeed, 1.0f);
    for (size_t i = 0; i < std::min(meshFilters.size(), originalVertices.size()); ++i) {
        if (!meshFilters[i]) continue;
        auto& vertices = meshFilters[i]->OwnMesh().vertices;
        for (size_t v = 0; v < std::min(vertices.size(), originalVertices[i].size()); ++v) {
            auto way = originalVertices[i][v] - vertices[v].position;
            vertices[v].position = vertices[v].position + way * share;
            if (way.Length() * (1 - share) > minVertsDistanceToRestore) isRepaired = false;
        }
        MeshChanged(*meshFilters[i], i);
    }
    if (isRepaired) isRepairing = false;
}

void RegisterVehicleMeshesDeformation(TypeRegistry& types) {
    AddComponent<VehicleMeshesDeformation>(types, "Game.VehicleMeshesDeformation");
}

}  // namespace Game
