#include "platform/cameras/CameraRig.h"
#include "platform/cameras/CameraStages.h"
#include "platform/cameras/RegisterTypes.h"
#include "platform/core/TypeRegistry.h"
#include "platform/render/Camera.h"
#include "tests/platform/physics/PhysicsTest.h"

namespace platform {
namespace {

struct Rigs {
    CameraRigs rigs;  ///< declared first, so that it is destroyed after the world
};

class CameraRigTest : public Rigs, public PhysicsTest {
protected:
    CameraRigTest() {
        RegisterCameraTypes(TypeRegistry::Instance());
        camera = world.Create("MainCamera")->Add<Camera>();
        hero = world.Create("Hero");
    }
    CameraRig* Rig(std::shared_ptr<CameraStage> stage) {
        auto rig = world.Create("Rig")->Add<CameraRig>();
        rig->camera = camera;
        rig->target = hero;
        rig->stages.push_back(std::move(stage));
        return rig;
    }
    Vector3 Seen(float seconds = 0.02f) {
        rigs.Update(seconds);
        return camera->Owner().Position();
    }

    Ref<Camera> camera;
    Ref<SceneObject> hero;
};

TEST_F(CameraRigTest, LooksOverTheShoulderAndAtThings) {
    auto stage = std::make_shared<ThirdPersonStage>();
    stage->shoulder = {0.5f, 1.5f, 0};
    auto rig = Rig(stage);
    hero->SetPosition({10, 0, 0});
    hero->SetRotation(Quaternion::FromEuler({0, 90, 0}));
    EXPECT_THAT(Seen(), IsNear(Vector3{6, 1.5f, -0.5f}, 1e-4f));
    rig->lookAt = world.Create("Door");
    rig->stages.push_back(std::make_shared<LookAtStage>());
    Seen();
    EXPECT_THAT(camera->Owner().Rotation() * Vector3(0, 0, 1),
                IsNear(Normalized(Vector3{-6, -1.5f, 0.5f}), 1e-4f));
}

TEST_F(CameraRigTest, KeepsAnEvenDistanceWhateverTheFrames) {
    Rig(std::make_shared<FollowStage>());
    Seen();
    for (int i = 0; i < 400; ++i) {
        auto seconds = i % 3 ? 0.007f : 0.04f;
        hero->SetPosition(hero->Position() + Vector3{0, 0, 20 * seconds});
        auto behind = hero->Position().z - Seen(seconds).z;
        if (i < 200) continue;
        EXPECT_NEAR(behind, 6 + 20 * 0.2f, 0.01f);
    }
}

TEST_F(CameraRigTest, ComesInFrontOfWallsAtOnceAndGoesBackSlowly) {
    auto rig = Rig(std::make_shared<FollowStage>());
    rig->Stage<FollowStage>()->offset = {0, 1.5f, -6};
    rig->stages.push_back(std::make_shared<KeepClearStage>());
    auto wall = Standing("Wall", {0, 2, -3}, {10, 4, 0.2f});
    RunFrame();
    EXPECT_NEAR(Seen().z, -3 + 0.1f + 0.25f, 0.02f);
    wall->Owner().DestroyNow();
    EXPECT_GT(Seen().z, -3);
    for (int i = 0; i < 250; ++i) Seen();
    EXPECT_NEAR(Seen().z, -6, 0.01f);
}

/// A wall must neither turn the view nor hide the person, whichever way he turns beside it.
TEST_F(CameraRigTest, LooksOverThePersonWhoseBackIsNearAWall) {
    constexpr float Frame = 0.02f, Quick = 200;  // seconds, degrees per second
    auto rig = Rig(std::make_shared<ThirdPersonStage>());
    rig->stages.push_back(std::make_shared<StayBehindStage>());
    hero->SetPosition({0, 1.5f, 0});
    auto wall = Standing("Wall", {0, 2, -0.8f}, {20, 8, 0.2f});
    RunFrame();
    std::optional<Vector3> before;
    for (auto yaw = 180.0f; yaw < 540; yaw += Quick * Frame) {
        hero->SetRotation(Quaternion::FromEuler({0, yaw, 0}));
        auto way = Seen(Frame) - hero->Position();
        auto angles = camera->Owner().Rotation().ToEuler();
        EXPECT_NEAR(std::remainder(angles.y - yaw, 360.0f), 0, 0.1f);
        EXPECT_LT(std::remainder(angles.x, 360.0f), 25) << yaw;
        EXPECT_GT(way.Length(), 0.7f) << yaw;
        EXPECT_GT(way.z, -0.5f) << "in the wall";
        auto inView = camera->Owner().Rotation().Inverse() * way;
        EXPECT_LT((inView - before.value_or(inView)).Length(), 0.5f) << yaw;
        before = inView;
    }
    wall->Owner().DestroyNow();
    hero->SetRotation({});
    for (int i = 0; i < 250; ++i) Seen();
    EXPECT_THAT(Seen(), IsNear(Vector3{0, 1.5f, -4}, 0.01f));
}

/// The person runs past the end of a wall that he nearly touches.
TEST_F(CameraRigTest, DoesNotJumpWhenACornerIsBesideThePerson) {
    constexpr float Frame = 0.02f, Speed = 5;  // seconds, m/s
    auto rig = Rig(std::make_shared<ThirdPersonStage>());
    rig->stages.push_back(std::make_shared<StayBehindStage>());
    Standing("Wall", {-1.3f, 2, 0}, {2, 8, 4});
    RunFrame();
    for (auto yaw : {0.0f, 15.0f, 30.0f}) {
        hero->SetRotation(Quaternion::FromEuler({0, yaw, 0}));
        rig->Cut();
        std::optional<Vector3> before;
        for (float z = -5; z < 5; z += Speed * Frame) {
            hero->SetPosition({0, 1.5f, z});
            auto way = Seen(Frame) - hero->Position();
            EXPECT_LT((way - before.value_or(way)).Length(), 1.2f) << yaw << " degrees, at " << z;
            before = way;
        }
    }
}

/// The camera stays out of a van that has just been parked, but ignores one that drives past.
TEST_F(CameraRigTest, StaysOutOfParkedCars) {
    auto rig = Rig(std::make_shared<ThirdPersonStage>());
    auto clear = std::make_shared<KeepClearStage>();
    clear->height = 0, clear->parked = 1;
    rig->stages.push_back(clear);
    auto& van = *Thing("Van", {0, 1.2f, -3}, {2, 2.4f, 4});
    van.hasWeight = false;
    van.SetVelocity({1, 0, 0});
    hero->SetPosition({0, 1.5f, 0});
    RunFrame();
    EXPECT_THAT(Seen(), IsNear(Vector3{0, 1.5f, -4}, 0.01f));
    van.SetVelocity({});
    EXPECT_GT(Seen().z, -1 + 0.2f);
    EXPECT_THAT(physics.Within(Seen(), 0.2f), testing::IsEmpty());
}

TEST_F(CameraRigTest, GlidesToTheRigThatLeads) {
    auto player = Rig(std::make_shared<OrbitStage>());
    Seen();
    auto aiming = Rig(std::make_shared<OrbitStage>());
    aiming->Stage<OrbitStage>()->distance = 2;
    aiming->fieldOfView = 40;
    EXPECT_FLOAT_EQ(Seen(0.1f).z, -6);
    EXPECT_LT(Seen(0.1f).z, -2.1f);
    for (int i = 0; i < 4; ++i) Seen(0.1f);
    EXPECT_FLOAT_EQ(Seen().z, -2);
    EXPECT_EQ(camera->fieldOfView, 40);

    player->priority = 1;
    player->glide = 0;
    EXPECT_FLOAT_EQ(Seen().z, -6);
    player->Owner().SetActive(false);
    aiming->Owner().SetActive(false);
    camera->Owner().SetPosition({1, 2, 3});
    EXPECT_EQ(Seen(), (Vector3{1, 2, 3}));
}

/// A camera stage of the game's own.
class Ceiling : public Component, public CameraStage {
public:
    void Shape(CameraView& view, const CameraRig&, float) override {
        view.place.y = std::min(view.place.y, 1.0f);
    }
};

TEST_F(CameraRigTest, AsksComponentsBesideItLast) {
    auto rig = Rig(std::make_shared<OrbitStage>());
    auto ceiling = rig->Owner().Add<Ceiling>();
    EXPECT_EQ(Seen().y, 1);
    ceiling->SetEnabled(false);
    EXPECT_EQ(Seen().y, 2);
}

TEST_F(CameraRigTest, LimitsTheWayUpAndDown) {
    auto rig = Rig(std::make_shared<ThirdPersonStage>());
    auto lock = std::make_shared<PitchLockStage>();
    lock->lowest = -20, lock->highest = 30;
    rig->stages.push_back(lock);
    for (auto [pitch, expected] : {std::pair{-60.0f, -20.0f}, {-10.0f, -10.0f}, {50.0f, 30.0f}}) {
        hero->SetRotation(Quaternion::FromEuler({pitch, 200, 0}));
        Seen();
        auto turn = camera->Owner().Rotation().ToEuler();
        EXPECT_NEAR(std::remainder(turn.x, 360.0f), expected, 0.01f);
        EXPECT_NEAR(turn.y, 200, 0.01f);
    }
}

TEST_F(CameraRigTest, ReadsItsStagesFromFilesAndCopiesThem) {
    auto read =
        world.ReadTemplate("Rig", R"({ "name": "R", "components": [{ "Platform.CameraRig": { "stages": [
        { "$type": "Platform.ThirdPersonStage", "distance": 9 }, { "$type": "Platform.KeepClearStage" }] } }] })");
    auto copy = world.Copy(*read)->Find<CameraRig>();
    ASSERT_TRUE(copy->Stage<ThirdPersonStage>());
    EXPECT_EQ(copy->Stage<ThirdPersonStage>()->distance, 9);
    EXPECT_NE(copy->Stage<ThirdPersonStage>(), read->Find<CameraRig>()->Stage<ThirdPersonStage>());
    EXPECT_TRUE(copy->Stage<KeepClearStage>());
}

TEST_F(CameraRigTest, PostsAndTrunksDoNotMoveIt) {
    auto rig = Rig(std::make_shared<FollowStage>());
    rig->Stage<FollowStage>()->offset = {0, 1.5f, -6};
    rig->stages.push_back(std::make_shared<KeepClearStage>());
    Standing("Lamp", {0, 2, -1}, {0.3f, 4, 0.3f});
    RunFrame();
    for (int i = 0; i < 100; ++i) EXPECT_THAT(Seen(), IsNear(Vector3{0, 1.5f, -6}, 0.01f));
    Standing("Wall", {0, 2, -4}, {10, 4, 0.2f});  // behind the camera
    rig->Cut();
    RunFrame();
    EXPECT_NEAR(Seen().z, -4 + 0.1f + 0.25f, 0.02f);
}

TEST_F(CameraRigTest, SeesWallsBehindThoseWhoStandInBetween) {
    auto rig = Rig(std::make_shared<FollowStage>());
    rig->Stage<FollowStage>()->offset = {0, 1.5f, -6};
    rig->stages.push_back(std::make_shared<KeepClearStage>());
    Standing("Wall", {0, 2, -4}, {10, 4, 0.2f});
    Thing("Passer-by", {0, 1.5f, -2})->SetKinematic(true);
    RunFrame();
    EXPECT_NEAR(Seen().z, -4 + 0.1f + 0.25f, 0.02f);
}

TEST_F(CameraRigTest, BeginsAtTheLeadingRigWithoutAGlide) {
    Rig(std::make_shared<OrbitStage>());
    auto leading = Rig(std::make_shared<OrbitStage>());
    leading->Stage<OrbitStage>()->distance = 20;
    EXPECT_THAT(Seen(), IsNear(Vector3{0, 2, -20}, 1e-3f));
}

TEST_F(CameraRigTest, DoesNotGlideFromWhereItWasLeft) {
    auto player = Rig(std::make_shared<OrbitStage>());
    Seen();
    auto theft = Rig(std::make_shared<OrbitStage>());
    Seen();
    for (auto rig : {player, theft}) rig->SetEnabled(false);  // the player drives away
    Seen();
    hero->SetPosition({0, 0, 500});
    player->SetEnabled(true);
    EXPECT_THAT(Seen(), IsNear(Vector3{0, 2, 494}, 1e-3f));
}

}  // namespace
}  // namespace platform
