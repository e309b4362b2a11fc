/*
 * Spreads copies over a skinned mesh as it is posed at the moment of the call. ScatterNow bakes
 * the pose into _baked, builds the running area shares in _cdf from it, and then draws one point
 * for each copy. The order matters, because SamplePointOnMesh relies on shares that belong to the
 * same mesh. Points and normals are in the local space of the view until ScatterNow converts them
 * to world space.
 */
#include "game/world/spare/SkinnedSurfaceScatter.h"

#include <algorithm>

#include "game/base/PlaceCopy.h"
#include "game/base/Smoothing.h"
#include "game/world/people/VectorExtensionMethods.h"
#include "platform/core/Random.h"
#include "platform/core/TypeSource.h"

namespace Game {
namespace {

// Applies a pose to a direction. Subtracting the image of the origin removes the translation, but
// scale remains, so the result may not have length 1.
Vector3 Turned(const Matrix4& pose, const Vector3& way) { return pose.Apply(way) - pose.Apply({}); }

}  // namespace

void SkinnedSurfaceScatter::Describe(TypeBuilder<SkinnedSurfaceScatter>& type) {
    using T = SkinnedSurfaceScatter;
    // The stored name is "template", which is a keyword in C++ and can't name the member.
    type.Field<&T::skinned>()
        .Field("template", &T::original)
        .Field<&T::count>()
        .Field<&T::surfaceOffset>()
        .Field<&T::alignToNormal>()
        .Method("ScatterNow", &T::ScatterNow);
}

void SkinnedSurfaceScatter::OnCreate() {
    if (!skinned) skinned = Find<SkinnedView>();
}

void SkinnedSurfaceScatter::Bake() {
    _baked = *skinned->Shown();
    // Without skin data for every vertex, the mesh stays in its rest pose.
    if (_baked.skin.size() != _baked.vertices.size()) return;
    auto toLocal = skinned->Owner().ToWorld().Inverse();
    std::vector<Matrix4> poses;
    for (size_t i = 0; i < _baked.toBones.size(); ++i) {
        auto bone = i < skinned->bones.size() ? skinned->bones[i].Get() : nullptr;
        // Read from right to left: from the rest pose into the space of the bone, to the world,
        // and back into the space of the view. A missing bone still gets an entry, so that the
        // bone numbers in the skin keep matching.
        poses.push_back(bone ? toLocal * bone->ToWorld() * _baked.toBones[i] : Matrix4());
    }
    for (size_t i = 0; i < _baked.vertices.size(); ++i) {
        auto& vertex = _baked.vertices[i];
        // The rest values are copied first, because the vertex itself becomes the weighted sum
        // over up to four bones.
        auto rest = vertex;
        vertex.position = vertex.normal = {};
        for (size_t part = 0; part < 4; ++part) {
            auto weight = _baked.skin[i].weights[part];
            if (weight <= 0) continue;
            auto& pose = poses[_baked.skin[i].bones[part]];
            vertex.position = vertex.position + pose.Apply(rest.position) * weight;
            vertex.normal = vertex.normal + Turned(pose, rest.normal) * weight;
        }
    }
}

void SkinnedSurfaceScatter::ScatterNow() {
    if (!skinned || !original) return;
    Bake();
    BuildTriangleCdf(_baked);
    if (_cdf.empty()) return;
    auto& pose = skinned->Owner().ToWorld();
    for (int32_t i = 0; i < count; ++i) {
        Vector3 place, normal;
        SamplePointOnMesh(_baked, place, normal);
        auto up = VectorExtensionMethods::Direction(Turned(pose, normal));
        // A normal of zero gives no direction to align to, so such a copy stays unrotated.
        CopyTo(*original, pose.Apply(place + normal * surfaceOffset),
               alignToNormal && up != Vector3() ? FromUpTo(up) : Quaternion());
    }
}

// Adds up the triangle areas, each half the length of a cross product, and divides by the total.
// Areas of 1 and 3 give 0.25 and 1.
void SkinnedSurfaceScatter::BuildTriangleCdf(const Mesh& mesh) {
    constexpr float Nothing = 1e-8f;
    auto corner = [&](size_t at) -> auto& { return mesh.vertices[mesh.indices[at]].position; };
    _cdf.resize(mesh.indices.size() / 3);
    float total = 0;
    for (size_t i = 0; i < _cdf.size(); ++i) {
        auto& from = corner(i * 3);
        total += Cross(corner(i * 3 + 1) - from, corner(i * 3 + 2) - from).Length() / 2;
        _cdf[i] = total;
    }
    // A surface of almost no area gets 1, 2, 3 and so on. This avoids dividing by about zero and
    // keeps the values ascending for the binary search.
    for (size_t i = 0; i < _cdf.size(); ++i)
        _cdf[i] = total <= Nothing ? static_cast<float>(i + 1) : _cdf[i] / total;
}

void SkinnedSurfaceScatter::SamplePointOnMesh(const Mesh& mesh, Vector3& localPos,
                                              Vector3& localNormal) const {
    if (_cdf.empty()) return;
    auto& chance = Random::Current();
    // Takes the first triangle whose share reaches the drawn number, so large triangles are hit
    // more often. With shares of 0.25 and 1, a draw of 0.2 finds the first and 0.6 the second.
    auto found = std::ranges::lower_bound(_cdf, chance.Unit());
    // Rounding can leave the last share just below the draw; the limit keeps the index valid.
    auto triangle = std::min(static_cast<size_t>(found - _cdf.begin()), _cdf.size() - 1);
    auto u = chance.Unit(), v = chance.Unit();
    // Folds the outer half of the parallelogram back into the triangle, which keeps the points
    // even. For example, 0.8 and 0.6 become 0.2 and 0.4, which leaves 0.4 for the first corner.
    if (u + v > 1) {
        u = 1 - u;
        v = 1 - v;
    }
    auto mix = [&](Vector3 MeshVertex::* part) {
        auto corner = [&](size_t at) -> auto& {
            return mesh.vertices[mesh.indices[triangle * 3 + at]].*part;
        };
        return corner(0) * (1 - u - v) + corner(1) * u + corner(2) * v;
    };
    localPos = mix(&MeshVertex::position);
    localNormal = VectorExtensionMethods::Direction(mix(&MeshVertex::normal));
}

void RegisterSkinnedSurfaceScatter(TypeRegistry& types) {
    AddComponent<SkinnedSurfaceScatter>(types, "Game.SkinnedSurfaceScatter");
}

}  // namespace Game
