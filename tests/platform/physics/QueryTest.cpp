#include "platform/physics/Physics.h"
#include "platform/render/MeshView.h"
#include "tests/platform/physics/PhysicsTest.h"

namespace platform {
namespace {

class QueryTest : public PhysicsTest {};

TEST_F(QueryTest, RaysMeetBoxesExactly) {
    Standing("Floor", {0, -0.5f, 0}, {1100, 1, 1100});
    for (int i = 0; i < 1000; ++i) {
        Vector3 from{static_cast<float>(i * 37 % 1000) - 500, 0.6f, static_cast<float>(i * 91 % 1000) - 500};
        auto hit = physics.Cast({from, Normalized({0.02f, -1, 0.01f}), 2});
        ASSERT_TRUE(hit);
        EXPECT_NEAR(hit->point.y, 0, 1e-4f);
        EXPECT_EQ(hit->normal, (Vector3{0, 1, 0}));
    }
}

struct FormCase {
    const char* name;
    Form form;
    float top;  ///< height of the surface, 0.3 beside the middle of a form that is two high and one wide
};
void PrintTo(const FormCase& form, std::ostream* out) { *out << form.name; }

class FormTest : public QueryTest, public testing::WithParamInterface<FormCase> {};

TEST_P(FormTest, IsWhereRaysAndBallsMeetIt) {
    auto object = Make("Thing", {5, 0, 0});
    auto solid = AddSolid(*object, {1, 2, 1}, GetParam().form);
    solid->mesh = Mesh::Of(Shape::Box);
    if (GetParam().form == Form::Mesh) object->SetLocalScale({1, 2, 1});
    object->SetActive(true);
    auto hit = physics.Cast({{5.3f, 10, 0}, {0, -1, 0}, 20});
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->collider, solid);
    EXPECT_NEAR(hit->point.y, GetParam().top, 0.01f);
    EXPECT_NEAR(hit->distance, 10 - GetParam().top, 0.01f);
    EXPECT_FALSE(physics.Cast({{5.3f, 10, 0}, {0, -1, 0}, 8}));
    auto over = GetParam().top + 0.4f;
    EXPECT_EQ(physics.Within({5.3f, over, 0}, 0.45f).size(), 1u);
    EXPECT_TRUE(physics.Within({5.3f, over, 0}, 0.3f).empty());
    EXPECT_EQ(physics.WithinBox({5.3f, over, 0}, {0.1f, 0.9f, 0.1f}, {}).size(), 1u);
    EXPECT_TRUE(physics.WithinBox({5.3f, over, 0}, {0.1f, 0.6f, 0.1f}, {}).empty());
    auto bounds = solid->WorldExtent();
    EXPECT_NEAR(bounds.upper.x, 5.5f, 0.05f);
}

INSTANTIATE_TEST_SUITE_P(Each, FormTest,
                         testing::Values(FormCase{"Box", Form::Box, 1}, FormCase{"Ball", Form::Ball, 0.4f},
                                         FormCase{"Capsule", Form::Capsule, 0.9f},
                                         FormCase{"Mesh", Form::Mesh, 1}),
                         [](auto& info) { return std::string(info.param.name); });

TEST_F(QueryTest, CountsByLayerAndZone) {
    auto floor = Floor();
    auto zone = Zone("Zone", {0, 3, 0}, {1, 1, 1});
    auto box = Thing("Box", {0, 1.5f, 0});
    box->Owner().SetLayer(7);
    Ray down{{0, 10, 0}, {0, -1, 0}, 20};
    EXPECT_EQ(physics.Cast(down)->collider, box->Find<Collider>());
    EXPECT_EQ(physics.Cast(down, Layers::All, Zones::Count)->collider, zone);
    EXPECT_EQ(physics.Cast(down, ~(1u << 7))->collider, floor);
    EXPECT_FALSE(physics.Cast(down, 1u << 9));
    std::vector<Collider*> all;
    for (auto& hit : physics.CastAll(down, Layers::All, Zones::Count)) all.push_back(hit.collider);
    EXPECT_THAT(all, testing::ElementsAre(floor, zone, box->Find<Collider>()));
    EXPECT_EQ(physics.Within({0, 2, 0}, 3, Layers::All, Zones::Count), all);
}

TEST_F(QueryTest, SeesWhatMovedAMomentAgo) {
    auto box = Thing("Box", {0, 0, 0});
    box->Owner().SetPosition({50, 0, 0});
    EXPECT_TRUE(physics.Within({0, 0, 0}, 1).empty());
    EXPECT_EQ(physics.Within({50, 0, 0}, 1).size(), 1u);
    box->Owner().SetActive(false);
    EXPECT_TRUE(physics.Within({50, 0, 0}, 1).empty());
}

TEST_F(QueryTest, ATurnedBoxIsOnlyWhereItIs) {
    Standing("Pole", {0, 0, 0}, {0.2f, 10, 0.2f});
    auto turned = Quaternion::FromEuler({0, 45, 0});
    EXPECT_TRUE(physics.WithinBox({1, 0, 1}, {4, 1, 0.5f}, turned).size() == 0);
    EXPECT_EQ(physics.WithinBox({1, 0, 1}, {0.5f, 1, 4}, turned).size(), 1u);
}

TEST_F(QueryTest, AMeshIsHollowUntilItMoves) {
    auto bowl = std::make_shared<Mesh>();  // two planes that lean towards each other
    for (auto [x, y] : {std::pair(-2.0f, 2.0f), {0, 0}, {2, 2}}) {
        for (float z : {-2.0f, 2.0f}) bowl->vertices.push_back({{x, y, z}, {0, 1, 0}});
    }
    bowl->indices = {0, 1, 3, 0, 3, 2, 2, 3, 5, 2, 5, 4};
    auto object = Make("Bowl", {0, 0, 0});
    object->Add<MeshView>()->mesh = bowl;
    object->Add<Collider>()->form = Form::Mesh;
    object->SetActive(true);
    auto ball = Thing("Ball", {0.5f, 3, 0}, {0.4f, 0.4f, 0.4f}, Form::Ball);
    Pass(6);
    EXPECT_THAT(ball->Owner().Position(), IsNear(Vector3{0, 0.28f, ball->Owner().Position().z}, 0.05f));
    EXPECT_NEAR(physics.Cast({{0.5f, 5, 1.5f}, {0, -1, 0}, 10})->point.y, 0.5f, 0.001f);
    object->Add<Body>()->hasWeight = false;
    ball->Owner().SetActive(false);
    EXPECT_NEAR(physics.Cast({{0.5f, 5, 1.5f}, {0, -1, 0}, 10})->point.y, 2, 0.03f);
}

TEST_F(QueryTest, ABallFliesUpToTheWall) {
    Standing("Wall", {0, 0, 10}, {10, 10, 1});
    auto hit = physics.CastBall({{0, 0, 0}, {0, 0, 1}, 20}, 0.5f);
    ASSERT_TRUE(hit);
    EXPECT_NEAR(hit->distance, 9, 0.05f);
    EXPECT_FALSE(physics.CastBall({{0, 0, 0}, {0, 0, 1}, 8}, 0.5f));
}

TEST_F(QueryTest, FiltersOfSweepsMayCastRays) {
    for (int i = 0; i < 300; ++i)
        Standing("Post", {static_cast<float>(i * 37 % 101), 0, static_cast<float>(i * 91 % 103)}, {1, 4, 1});
    for (int i = 0; i < 100; ++i) {
        Ray way{{static_cast<float>(i), 0, -5}, {0, 0, 1}, 110};
        auto all = physics.CastAll(way);
        auto wanted = all.empty() ? nullptr : all.back().collider;
        auto isWanted = [&](const Collider& post) {
            return physics.Cast({post.Owner().Position() + Vector3{0, 5, 0}, {0, -1, 0}, 5}) &&
                   &post == wanted;
        };
        auto hit = physics.CastBall(way, 0.1f, Layers::All, Movers::Count, isWanted);
        EXPECT_EQ(hit ? hit->collider : nullptr, wanted);
    }
}

TEST_F(QueryTest, ThingsThatComeAndGoLeaveNothingBehind) {
    Floor();
    for (int round = 0; round < 5; ++round) {
        std::vector<SceneObject*> all;
        for (int i = 0; i < 50; ++i) all.push_back(&Thing("Box", {i * 0.5f, 1, 0})->Owner());
        Pass(0.2f);
        for (auto object : all) object->DestroyNow();
        Pass(0.2f);
    }
    EXPECT_EQ(physics.Within({0, 0, 0}, 100).size(), 1u);
}

}  // namespace
}  // namespace platform
