#include <gtest/gtest.h>

#include "platform/render/Mesh.h"

namespace platform {
namespace {

TEST(MeshTest, BoundsHoldItHoweverItStands) {
    auto pose = Matrix4::FromPose({5, 1, 2}, Quaternion::FromEuler({20, 70, 10}), {3, 1, -0.5f});
    for (auto shape : {Shape::Box, Shape::Plane, Shape::Sphere}) {
        auto& mesh = *Mesh::Of(shape);
        auto bounds = mesh.Around().Transformed(pose);
        for (auto& vertex : mesh.vertices) {
            EXPECT_LE((pose.Apply(vertex.position) - bounds.center).Length(), bounds.radius + 1e-4f);
        }
    }
}

TEST(MeshTest, WorksOutNormalsAndBoundsAnewAfterAChange) {
    auto mesh = *Mesh::Of(Shape::Plane);
    EXPECT_NEAR(mesh.Around().radius, std::sqrt(0.5f), 1e-4f);
    for (auto& vertex : mesh.vertices) vertex.position = {vertex.position.x * 4, vertex.position.z, 0};
    ++mesh.version;
    mesh.SmoothNormals();
    EXPECT_NEAR(mesh.Around().radius, std::sqrt(4.25f), 1e-4f);
    // Now the mesh is upright and faces a viewer who looks along z.
    EXPECT_EQ(mesh.vertices[0].normal, (Vector3{0, 0, -1}));
}

}  // namespace
}  // namespace platform
