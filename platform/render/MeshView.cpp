#include "platform/render/MeshView.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "platform/core/Clock.h"
#include "platform/core/TypeRegistry.h"
#include "platform/render/Scenery.h"
#include "platform/scene/SceneObject.h"

namespace platform {

void MeshView::Describe(TypeBuilder<MeshView>& type) {
    type.Field<&MeshView::shape>()
        .Field<&MeshView::color>()
        .Field<&MeshView::materials>()
        .Field<&MeshView::role>();
}

void DescribeType(TypeBuilder<MeshView::Role>& type) {
    using Role = MeshView::Role;
    type.Row("Moving", Role::Moving).Row("Still", Role::Still).Row("Ground", Role::Ground);
}

size_t MeshView::MaterialCount() const { return std::max(Shown()->materials.size(), materials.size()); }

const Material* MeshView::MaterialAt(size_t at) const {
    if (at < materials.size() && materials[at]) return materials[at].get();
    auto& given = Shown()->materials;
    return at < given.size() ? given[at].get() : nullptr;
}

Material* MeshView::OwnMaterial(std::string_view name) {
    for (size_t at = 0; at < MaterialCount(); ++at) {
        auto material = MaterialAt(at);
        if (!material || material->name != name) continue;
        if (materials.size() <= at) materials.resize(at + 1);
        if (materials[at].use_count() != 1) materials[at] = std::make_shared<Material>(*material);
        return materials[at].get();
    }
    return nullptr;
}

Mesh& MeshView::OwnMesh() {
    if (!ownMesh || mesh != ownMesh) {
        ownMesh = std::make_shared<Mesh>(*Shown());
        mesh = ownMesh;
    }
    return *ownMesh;
}

Bounds MeshView::Around() const { return Shown()->Around().Transformed(Owner().ToWorld()); }

bool MeshView::IsFollowed() const {
    return std::ranges::any_of(Scenery::Current().followed,
                               [&](auto& whole) { return whole && Owner().IsBelow(*whole); });
}

/// The share of the line from `from` to `from + way` up to where it crosses the triangle; 1 if it doesn't
/// (Möller–Trumbore algorithm).
static float ShareUntil(const Vector3& from, const Vector3& way, const MeshVertex& first,
                        const MeshVertex& second, const MeshVertex& third) {
    auto right = second.position - first.position, up = third.position - first.position;
    auto slant = Cross(way, up);
    auto steepness = Dot(right, slant);
    if (steepness == 0) return 1;  // the line is parallel to the triangle
    auto aside = from - first.position, turned = Cross(aside, right);
    auto across = Dot(aside, slant) / steepness, along = Dot(way, turned) / steepness;
    auto share = Dot(up, turned) / steepness;
    return across >= 0 && along >= 0 && across + along <= 1 && share >= 0 ? std::min(share, 1.0f) : 1;
}

float MeshView::FreeShare(const Vector3& a, const Vector3& b) const {
    auto ball = Around();
    auto share = Dot(ball.center - a, b - a) / std::max(Dot(b - a, b - a), 1e-9f);
    auto nearest = a + (b - a) * std::clamp(share, 0.0f, 1.0f);
    auto free = 1.0f;
    if ((nearest - ball.center).Length() > ball.radius) return free;
    auto toOwn = Owner().ToWorld().Inverse();
    auto from = toOwn.Apply(a), way = toOwn.Apply(b) - from;
    auto& mesh = *Shown();
    auto& vertices = mesh.vertices;
    auto& indices = mesh.indices;
    for (size_t at = 0; at + 2 < std::min(mesh.solidIndices, indices.size()); at += 3) {
        free = std::min(free, ShareUntil(from, way, vertices[indices[at]], vertices[indices[at + 1]],
                                         vertices[indices[at + 2]]));
    }
    return free;
}

float MeshView::FadeNearCamera(float distance, const Clock& clock) {
    // Distances from the camera, as multiples of hiddenWithin: nearer than Leaving, the mesh fades out, and
    // nearer than Gone it is invisible. Beyond Back it fades in again.
    constexpr float Gone = 1, Leaving = 1.35f, Back = 1.5f;
    constexpr float Fading = 0.3f;  // seconds
    if (hiddenWithin <= 0 && !isInTheWay && fadeSince < 0) return 1;
    auto away = hiddenWithin > 0 ? distance / hiddenWithin : std::numeric_limits<float>::infinity();
    auto now = clock.UnscaledTime();
    auto isNear = isInTheWay || away < (isFadingOut ? Back : Leaving);
    if (std::exchange(isFadingOut, isNear) != isNear) {
        // If the last fade hasn't ended, this one starts from the share that is visible now.
        fadeSince = now - std::max(0.0, Fading - (now - fadeSince));
    }
    auto changed = std::min(static_cast<float>(now - fadeSince) / Fading, 1.0f);
    if (!isFadingOut && changed == 1) staysBelow = Nowhere;
    auto left = std::lerp(fadedShare, 1.0f, isFadingOut ? 1 - changed : changed);
    return std::min(left, (away - Gone) / (Leaving - Gone));
}

MeshView::Look MeshView::LookFrom(float distance, float detail) const {
    // The finer mesh returns only below this share of the distance at which it vanished, otherwise the two
    // would alternate quickly at the limit.
    constexpr float Kept = 0.95f;
    if (distance > goneFrom * (look == Look::None ? Kept : 1)) return Look::None;
    if (farMesh && distance > farFrom * detail * (look == Look::Full ? 1 : Kept)) return Look::Simple;
    return Look::Full;
}

float MeshView::ChangeLook(Look next, bool isOnScreen, const Clock& clock) {
    constexpr float Fading = 0.4f;  // seconds
    auto now = clock.UnscaledTime();
    if (next != look) {
        lookBefore = std::exchange(look, next);
        lookSince = clock.Frame() < unseenFrom ? now : now - Fading;
    }
    if (!isOnScreen) return 1;
    unseenFrom = clock.Frame() + 2;
    if (lookBefore == look) return 1;
    return std::clamp(static_cast<float>(now - lookSince) / Fading, 0.02f, 1.0f);
}

const std::shared_ptr<const Mesh>& MeshView::ShownAs(Look asked) const {
    static const std::shared_ptr<const Mesh> Nothing = std::make_shared<Mesh>();
    if (asked == Look::None) return Nothing;
    return asked == Look::Simple && farMesh ? farMesh : Shown();
}

void MeshView::OnEnable() {
    scenery = &Scenery::Current();
    place = scenery->meshes.size();
    scenery->meshes.push_back(this);
}

void MeshView::OnDisable() {
    auto& meshes = scenery->meshes;
    meshes[place] = meshes.back();
    meshes[place]->place = place;
    meshes.pop_back();
}

void RegisterMeshView(TypeRegistry& types) {
    types.Add<MeshView::Role>("Platform.MeshRole");
    AddComponent<MeshView>(types, "Platform.MeshView");
}

}  // namespace platform
