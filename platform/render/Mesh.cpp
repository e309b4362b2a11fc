#include "platform/render/Mesh.h"

#include "platform/core/TypeRegistry.h"

namespace platform {
namespace {

/// Adds a rectangle. `right` and `up` lead from its centre to its edges; it faces along up × right.
void AddQuad(Mesh& mesh, const Vector3& center, const Vector3& right, const Vector3& up) {
    auto first = static_cast<uint32_t>(mesh.vertices.size());
    auto normal = Normalized(Cross(up, right));
    for (auto& corner :
         {center - right - up, center - right + up, center + right + up, center + right - up}) {
        mesh.vertices.push_back({corner, normal});
    }
    for (uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(first + corner);
}

Mesh MakeBox() {
    Mesh mesh;
    for (int side = 0; side < 4; ++side) {
        auto turn = Quaternion::AngleAxis(90.0f * static_cast<float>(side), {0, 1, 0});
        AddQuad(mesh, turn * Vector3{0, 0, -0.5f}, turn * Vector3{0.5f, 0, 0}, {0, 0.5f, 0});
    }
    AddQuad(mesh, {0, 0.5f, 0}, {0.5f, 0, 0}, {0, 0, 0.5f});
    AddQuad(mesh, {0, -0.5f, 0}, {0.5f, 0, 0}, {0, 0, -0.5f});
    return mesh;
}

Mesh MakePlane() {
    Mesh mesh;
    AddQuad(mesh, {}, {0.5f, 0, 0}, {0, 0, 0.5f});
    return mesh;
}

Mesh MakeSphere() {
    constexpr uint32_t Rings = 24, Sectors = 48;
    Mesh mesh;
    for (uint32_t ring = 0; ring <= Rings; ++ring) {
        auto down = Pi * static_cast<float>(ring) / Rings;
        for (uint32_t sector = 0; sector <= Sectors; ++sector) {
            auto around = 2 * Pi * static_cast<float>(sector) / Sectors;
            Vector3 normal{std::sin(down) * std::cos(around), std::cos(down),
                           std::sin(down) * std::sin(around)};
            mesh.vertices.push_back({normal * 0.5f, normal});
        }
    }
    for (uint32_t ring = 0; ring < Rings; ++ring) {
        for (uint32_t sector = 0; sector < Sectors; ++sector) {
            auto upper = ring * (Sectors + 1) + sector;
            auto lower = upper + Sectors + 1;
            for (auto corner : {upper, upper + 1, lower, upper + 1, lower + 1, lower}) {
                mesh.indices.push_back(corner);
            }
        }
    }
    return mesh;
}

}  // namespace

void DescribeType(TypeBuilder<Shape>& type) {
    type.Row("Box", Shape::Box).Row("Plane", Shape::Plane).Row("Sphere", Shape::Sphere);
}

const Bounds& Mesh::Around() const {
    if (aroundVersion == version || vertices.empty()) return around;
    auto lowest = vertices[0].position, highest = lowest;
    for (auto& vertex : vertices) {
        auto& at = vertex.position;
        lowest = {std::min(lowest.x, at.x), std::min(lowest.y, at.y), std::min(lowest.z, at.z)};
        highest = {std::max(highest.x, at.x), std::max(highest.y, at.y), std::max(highest.z, at.z)};
    }
    around = {(lowest + highest) * 0.5f, 0};
    for (auto& vertex : vertices) {
        around.radius = std::max(around.radius, (vertex.position - around.center).Length());
    }
    aroundVersion = version;
    return around;
}

void Mesh::SmoothNormals() {
    for (auto& vertex : vertices) vertex.normal = {};
    for (size_t at = 0; at + 2 < indices.size(); at += 3) {
        MeshVertex* corners[] = {&vertices[indices[at]], &vertices[indices[at + 1]],
                                 &vertices[indices[at + 2]]};
        auto& from = corners[0]->position;
        // Not normalized, so that larger triangles have more weight.
        auto across = Cross(corners[1]->position - from, corners[2]->position - from);
        for (auto corner : corners) corner->normal = corner->normal + across;
    }
    for (auto& vertex : vertices) vertex.normal = Normalized(vertex.normal);
}

const std::shared_ptr<const Mesh>& Mesh::Of(Shape shape) {
    static const auto box = std::make_shared<const Mesh>(MakeBox());
    static const auto plane = std::make_shared<const Mesh>(MakePlane());
    static const auto sphere = std::make_shared<const Mesh>(MakeSphere());
    switch (shape) {
        case Shape::Plane:
            return plane;
        case Shape::Sphere:
            return sphere;
        default:
            return box;
    }
}

void RegisterMesh(TypeRegistry& types) { types.Add<Shape>("Platform.Shape"); }

}  // namespace platform
