#include "platform/navigation/Navigator.h"
#include "platform/navigation/Obstacle.h"
#include "platform/navigation/WalkSurface.h"
#include "tests/platform/physics/PhysicsTest.h"

namespace platform {
namespace {

struct WithNavigation {
    Navigation navigation;  ///< declared first, so that it is destroyed after the world
};

class NavigatorTest : public WithNavigation, public PhysicsTest {
protected:
    void Bake() {
        WalkGround ground;
        ground.AddStanding(world);
        navigation.map = WalkMap::Bake(ground);
    }
    /// A floor with a wall across it that has a gap at its right end.
    void BakeRoom() {
        Standing("Floor", {0, -0.5f, 0}, {40, 1, 40});
        Standing("Wall", {-4, 1, 0}, {32, 2, 1});
        Bake();
    }
    Navigator* PutWalker(const Vector3& place) {
        auto walker = Make("Walker", place)->Add<Navigator>();
        walker->Owner().SetActive(true);
        return walker;
    }
    Navigator* PutPerson(const Vector3& place) {
        auto object = Make("Person", place);
        auto body = object->Add<Body>();
        body->SetMass(70);
        body->SetUpright(true);
        AddSolid(*object, {0.6f, 1.8f, 0.6f}, Form::Capsule)->center = {0, 0.9f, 0};
        auto walker = object->Add<Navigator>();
        object->SetActive(true);
        return walker;
    }
};

TEST_F(NavigatorTest, WalksAroundWallsAndStopsAtItsGoal) {
    BakeRoom();
    for (auto walker : {PutWalker({0, 0, -8}), PutPerson({2, 0, -8})}) {
        auto& object = walker->Owner();
        walker->speed = 4;
        walker->GoTo({0, 0, 8});
        Pass(1);
        EXPECT_GT(walker->RemainingDistance(), 20);
        EXPECT_NEAR(walker->Velocity().Length(), 4, 0.1f);
        EXPECT_GT((object.Rotation() * Vector3{0, 0, 1}).x, 0.8f);
        for (int i = 0; i < 500 && walker->RemainingDistance() > 0.1f; ++i) {
            RunFrame();
            auto place = object.Position();
            EXPECT_FALSE(std::abs(place.z) < 0.7f && place.x < 12.2f) << place.x;
        }
        Pass(1);
        EXPECT_THAT(object.Position(), IsNear(Vector3{0, 0, 8}, 0.2f));
        EXPECT_THAT(walker->Velocity(), IsNear(Vector3{}, 0.01f));
        object.DestroyNow();
    }
}

TEST_F(NavigatorTest, ComesBackToTheMapFromBesideIt) {
    BakeRoom();
    Standing("Yard", {0, -0.5f, -25}, {40, 1, 10});  // beyond the room's edge, not part of the baked map
    auto walker = PutPerson({0, 0, -22});
    walker->GoTo({8, 0, -8});
    Pass(8);
    EXPECT_THAT(walker->Owner().Position(), IsNear(Vector3{8, 0, -8}, 0.3f));
}

/// The narrow space between the pillars isn't part of the map. The map's edge leads past them.
TEST_F(NavigatorTest, ComesOutFromBetweenPillars) {
    for (auto aside : {-1.0f, 1.0f}) Standing("Pillar", {aside, 1, -0.75f}, {1, 2, 0.5f});
    BakeRoom();
    auto walker = PutPerson({0, 0, -0.85f});
    walker->GoTo({8, 0, -1.4f});
    Pass(5);
    EXPECT_THAT(walker->Owner().Position(), IsNear(Vector3{8, 0, -1.4f}, 0.3f));
}

TEST_F(NavigatorTest, ObeysWhileItWalks) {
    BakeRoom();
    auto walker = PutWalker({-10, 0, -8});
    walker->stoppingDistance = 2;
    walker->GoTo({10, 0, -8});
    Pass(1);
    walker->Halt(true);
    Pass(1);
    auto halted = walker->Owner().Position();
    Pass(1);
    EXPECT_EQ(walker->Owner().Position(), halted);
    walker->Halt(false);
    Pass(8);
    EXPECT_NEAR(walker->Owner().Position().x, 8, 0.2f);

    walker->Warp({-10, 0, 8});
    walker->GoTo({10, 0, 8});
    Pass(1);
    EXPECT_THAT(walker->Owner().Position(), IsNear(Vector3{-7, 0, 8}, 0.7f));
    walker->SetEnabled(false);
    auto disabled = walker->Owner().Position();
    Pass(1);
    EXPECT_EQ(walker->Owner().Position(), disabled);
}

TEST_F(NavigatorTest, TakesToAMapThatComesLater) {
    auto walker = PutWalker({0, 0, -8});
    walker->GoTo({0, 0, 8});
    Pass(0.5f);
    EXPECT_NEAR(walker->Owner().Position().x, 0, 0.01f);
    BakeRoom();
    Pass(1);
    EXPECT_GT(walker->Owner().Position().x, 1);
    navigation.map = nullptr;
    Pass(8);
    EXPECT_THAT(walker->Owner().Position(), IsNear(Vector3{0, 0, 8}, 0.2f));
}

TEST_F(NavigatorTest, OnlySaysWhereToWhenAskedTo) {
    BakeRoom();
    auto walker = PutWalker({10, 0, -8});
    walker->moves = false;
    walker->GoTo({10, 0, 8});
    for (int i = 0; i < 50; ++i) {
        walker->Owner().SetPosition(walker->Owner().Position() + Vector3{0, 0, 0.01f});
        RunFrame();
    }
    EXPECT_NEAR(walker->Owner().Position().z, -7.5f, 1e-3f);
    EXPECT_NEAR(walker->Velocity().Length(), 3.5f, 0.01f);
    EXPECT_NEAR(walker->RemainingDistance(), 16, 1.5f);
}

TEST_F(NavigatorTest, StopsAsNearAsItGetsToAGoalBeyondTheMap) {
    Standing("Floor", {0, -0.5f, 0}, {40, 1, 40});
    Standing("Island", {60, -0.5f, 0}, {40, 1, 40});
    Bake();
    auto walker = PutWalker({10, 0, 0});
    walker->GoTo({50, 0, 0});
    Pass(5);
    EXPECT_NEAR(walker->Owner().Position().x, 19.5f, 0.5f);
}

TEST_F(NavigatorTest, PassesOthersAndObstacles) {
    Standing("Floor", {0, -0.5f, 0}, {60, 1, 60});
    Bake();
    auto car = Make("Car", {0, 0, 0})->Add<Obstacle>();
    car->size = {0.9f, 0.75f, 2.2f};
    car->Owner().SetLocalEuler({0, 90, 0});
    car->Owner().SetActive(true);
    car->Owner().SetLocalScale({2, 2, 2});
    auto there = PutWalker({0.3f, 0, -10}), back = PutWalker({0, 0, 10});
    there->GoTo({0, 0, 10}), back->GoTo({0, 0, -10});
    auto closest = 100.0f;
    for (int i = 0; i < 500; ++i) {
        RunFrame();
        auto a = there->Owner().Position(), b = back->Owner().Position();
        closest = std::min(closest, (a - b).Length());
        EXPECT_FALSE(std::abs(a.x) < 2.2f && std::abs(a.z) < 0.9f) << a.x << ' ' << a.z;
    }
    EXPECT_GT(closest, 0.6f);
    EXPECT_THAT(there->Owner().Position(), IsNear(Vector3{0, 0, 10}, 0.3f));
    EXPECT_THAT(back->Owner().Position(), IsNear(Vector3{0, 0, -10}, 0.3f));
}

TEST_F(NavigatorTest, WhoMakesWayForOthersDoesNotStayAtAPost) {
    Standing("Floor", {0, -0.5f, 0}, {40, 1, 40});
    for (auto x : {-1.0f, 1.0f}) {
        for (auto z = -6.0f; z <= 6; z += 3)
            Standing("Post", {x, 1, z}, {0.3f, 2, 0.3f})->Owner().SetLocalEuler({0, 20, 0});
    }
    Bake();
    std::vector<Navigator*> people;
    for (int i = 0; i < 12; ++i) {
        auto x = 0.5f * static_cast<float>(i % 3 - 1),
             z = (i % 2 ? 1 : -1) * (9 + 0.4f * static_cast<float>(i));
        people.push_back(PutPerson({x, 0, z}));
        people.back()->speed = 2;
        people.back()->GoTo({x, 0, -z});
    }
    Pass(45);
    for (auto person : people) EXPECT_LT(person->RemainingDistance(), 0.5f);
}

/// The obstacles are sorted into cells, and only those around the walker are searched.
TEST_F(NavigatorTest, NoticesAWideObstacleEquallyFarEverywhere) {
    InTheWay walker, wide;
    wide.radius = 1.5f;
    wide.owner = &wide;
    for (auto start = -6.0f; start < 6; start += 0.5f) {
        walker.place = {0, 0, start};
        wide.place = wide.middle = {0, 0, start + 4.9f};
        navigation.Put(wide);
        EXPECT_NE(navigation.KeepAside(walker, {0, 0, 1}, 3).x, 0) << start;
    }
    navigation.Remove(wide);
}

TEST_F(NavigatorTest, ClimbsStepsAndStaysOnTheGround) {
    Floor();
    for (int i = 0; i < 8; ++i) {
        auto height = 0.2f * static_cast<float>(i + 1);
        Standing("Step", {0, height / 2, 5 + 0.35f * static_cast<float>(i)}, {3, height, 0.35f});
    }
    Standing("Landing", {0, 0.8f, 10}, {3, 1.6f, 4.7f});
    Bake();
    for (auto walker : {PutWalker({0, 0, 0}), PutPerson({0, 0, -1})}) {
        walker->GoTo({0, 1.6f, 11});
        Pass(6);
        EXPECT_THAT(walker->Owner().Position(), IsNear(Vector3{0, 1.6f, 11}, 0.3f));
        walker->Owner().DestroyNow();
    }
}

/// Landing slows the walker, and the map lies higher than the ground here. Neither may make him jump again.
TEST_F(NavigatorTest, WhoStepsDownDoesNotHopOn) {
    constexpr float Ground = 0.11f;
    Standing("Ground", {0, Ground - 0.5f, 0}, {40, 1, 40});
    Standing("Kerb", {0, Ground, -5}, {4, 0.3f, 4});
    Bake();
    auto person = PutPerson({0, Ground + 0.16f, -5});
    person->speed = 2;
    person->GoTo({0, Ground, 15});
    Pass(3);
    for (int i = 0; i < 100; ++i) {
        Pass(0.02f);
        ASSERT_NEAR(person->Owner().Position().y, Ground, 0.05f);
    }
    EXPECT_GT(person->Owner().Position().z, 3);
}

TEST_F(NavigatorTest, IsSeenAtAnEvenPaceAndTheSameAtAnyFrameRate) {
    std::vector<Vector3> ends;
    for (auto rate : {50, 144}) {
        Navigation own;
        PhysicsBed bed(rate);
        auto walker = bed.Make("Walker", {})->Add<Navigator>();
        walker->Owner().SetActive(true);
        walker->GoTo({30, 0, 10});
        bed.Pass(1);
        auto before = walker->Owner().Position();
        for (int i = 0; i < rate; ++i) {
            bed.RunFrame();
            auto now = walker->Owner().Position();
            EXPECT_NEAR((now - before).Length() * static_cast<float>(rate), 3.5f, 0.05f);
            before = now;
        }
        ends.push_back(before);
    }
    EXPECT_THAT(ends[1], IsNear(ends[0], 0.08f));
}

TEST(WalkMapTest, LeadsRoundAWireFence) {
    WalkGround ground;
    ground.AddBox(Matrix4::FromPose({0, -0.5f, 0}, {}, {60, 1, 60}));
    auto turned = Quaternion::FromEuler({0, 4.7f, 0});
    ground.AddBlock(Matrix4::FromPose({0, 1, 0}, turned, {40, 2, 0.08f}));
    auto map = WalkMap::Bake(ground);
    for (auto x = -8.0f; x <= 8; x += 0.5f) {
        auto beyond = map->Walk(*map->Nearest({x, 0, 3}), {x, 0, -3});
        EXPECT_GT(beyond.place.z, -1) << x;
    }
}

TEST(WalkMapTest, IsTheSameFromItsFile) {
    WalkGround ground;
    ground.AddBox(Matrix4::FromPose({0, -0.5f, 0}, {}, {200, 1, 200}));
    ground.AddBlock(Matrix4::FromPose({0, 1, 0}, Quaternion::FromEuler({0, 45, 0}), {20, 2, 1}));
    ground.AddBox(Matrix4::FromPose({50, 5, 50}, {}, {20, 1, 20}));
    auto baked = WalkMap::Bake(ground);
    EXPECT_TRUE(baked->Nearest({50, 5.5f, 50}, 1));
    baked->KeepReachable({0, 0, 20});
    EXPECT_FALSE(baked->Nearest({50, 5.5f, 50}, 1));
    auto file = baked->Write();
    auto read = WalkMap::Read(file);
    std::vector<Vector3> ways[2];
    for (auto& map : {baked, read}) {
        auto& way = ways[map == read];
        EXPECT_TRUE(map->FindWay(*map->Nearest({-5, 0, 5}), *map->Nearest({5, 0, -5}), way));
    }
    EXPECT_EQ(ways[0], ways[1]);
    EXPECT_GT(ways[0].size(), 1);
    EXPECT_FALSE(WalkMap::Read(std::span(file).first(file.size() / 2)));
    EXPECT_FALSE(WalkMap::Read({}));
    for (size_t at = 0; at < file.size(); at += at < 40 ? 1 : 997) {
        auto damaged = file;
        damaged[at] ^= std::byte(0x7f);
        EXPECT_FALSE(WalkMap::Read(damaged)) << at;
    }
}

TEST_F(NavigatorTest, TheMapOfAnotherSceneStaysWhenOneLeaves) {
    Standing("Floor", {0, -0.5f, 0}, {20, 1, 20});
    auto street = world.Create("Street")->Add<WalkSurface>();
    RunFrame();
    auto shop = world.Create("Shop")->Add<WalkSurface>();
    RunFrame();
    EXPECT_EQ(navigation.map, shop->map);
    shop->Owner().DestroyNow();
    EXPECT_EQ(navigation.map, street->map);
    street->Owner().DestroyNow();
    EXPECT_EQ(navigation.map, nullptr);
}

}  // namespace
}  // namespace platform
