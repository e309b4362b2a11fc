#include "platform/core/Text.h"
#include "platform/physics/Walker.h"
#include "tests/platform/physics/PhysicsTest.h"

namespace platform {
namespace {

class WalkerTest : public PhysicsTest {
protected:
    Walker* PutOn(const Vector3& place) {
        auto object = Make("Walker", place);
        auto walker = object->Add<Walker>();
        object->SetActive(true);
        return walker;
    }
    /// Walks for `seconds`. `speed` is in metres per second.
    void Walk(Walker& walker, const Vector3& speed, float seconds, float framesPerSecond = 60) {
        constexpr float Falling = 15;
        auto frame = 1 / framesPerSecond;
        for (auto left = seconds; left > 0; left -= frame) {
            walker.Move((speed + Vector3{0, -Falling, 0}) * frame);
            highest = std::max(highest, walker.Owner().Position().y);
        }
    }
    float highest = 0;
};

TEST_F(WalkerTest, KeepsToEvenGround) {
    Standing("Ground", {0, -0.5f, 0}, {1100, 1, 1100});
    auto walker = PutOn({-40.3f, 0.05f, -45.1f});
    for (int i = 0; i < 300; ++i) {
        Walk(*walker, {3, 0, 1}, 0.01f);
        if (i < 5) continue;
        EXPECT_TRUE(walker->IsGrounded());
        EXPECT_NEAR(walker->Owner().Position().y, 0.02f, 0.03f);
    }
    EXPECT_NEAR(walker->Owner().Position().x, -40.3f + 15, 0.1f);
}

TEST_F(WalkerTest, SlidesAlongWalls) {
    Floor();
    Standing("Wall", {0, 2, 10}, {40, 4, 0.2f});
    auto walker = PutOn({0, 0.05f, 5});
    Walk(*walker, {2, 0, 5}, 4);
    EXPECT_NEAR(walker->Owner().Position().x, 8, 0.3f);
    EXPECT_NEAR(walker->Owner().Position().z, 9.9f - 0.28f, 0.05f);
}

/// The edge of a kerb touches the round end of the walker's capsule, where it looks like level ground.
TEST_F(WalkerTest, DoesNotStickToKerbs) {
    Floor();
    std::string stuck;
    for (int i = 0; i < 12; ++i) {
        auto height = 0.05f + 0.01f * static_cast<float>(i), at = 8 * static_cast<float>(i) - 44;
        Standing("Kerb", {at + 1, 0, 0}, {2, 2 * height, 60});
        for (float aside : {0.01f, 0.05f, 0.2f}) {
            auto walker = PutOn({at - 0.3f, 0.05f, -20});
            Walk(*walker, {5 * aside, 0, 5}, 4);
            if (walker->Owner().Position().z < -2) stuck += Format(" {0} at {1}", height, aside);
            walker->Owner().DestroyNow();
        }
    }
    EXPECT_EQ(stuck, "");
}

TEST_F(WalkerTest, ClimbsStairsUpAndDown) {
    Floor();
    for (int i = 0; i < 8; ++i) {
        auto height = 0.2f * (i + 1);
        Standing("Step", {0, height / 2, 5 + i * 0.35f}, {3, height, 0.35f});
    }
    Standing("Landing", {0, 0.8f, 10}, {3, 1.6f, 4.7f});
    for (auto [speed, framesPerSecond] : {std::pair{2.0f, 60.0f}, {10.0f, 10.0f}}) {
        auto walker = PutOn({0, 0.05f, 3});
        Walk(*walker, {0, 0, speed}, 6.6f / speed, framesPerSecond);
        EXPECT_NEAR(walker->Owner().Position().y, 1.6f, 0.05f);
        EXPECT_GT(walker->Owner().Position().z, 8);
        Walk(*walker, {0, 0, -speed}, 6.6f / speed, framesPerSecond);
        EXPECT_NEAR(walker->Owner().Position().y, 0, 0.05f);
        walker->Owner().DestroyNow();
    }
}

TEST_F(WalkerTest, StopsAtWhatIsTooHighOrTooSteep) {
    struct Case {
        float degrees;
        bool isClimbed;
    };
    for (auto [degrees, isClimbed] : {Case{29, true}, {57, false}}) {
        PhysicsBed::Floor();
        highest = 0;
        auto slope = Standing("Slope", {0, 0, 10}, {6, 0.2f, 16});
        slope->Owner().SetLocalEuler({-degrees, 0, 0});
        auto walker = PutOn({0, 0.05f, 0});
        Walk(*walker, {0, 0, 3}, 4);
        EXPECT_EQ(highest > 1, isClimbed) << degrees << " degrees: " << highest;
        slope->Owner().DestroyNow();
        walker->Owner().DestroyNow();
    }
    Standing("Ledge", {0, 0.25f, 10}, {6, 0.5f, 6});
    auto walker = PutOn({0, 0.05f, 5});
    Walk(*walker, {0, 0, 3}, 3);
    EXPECT_NEAR(walker->Owner().Position().z, 7 - 0.28f, 0.05f);
}

/// Pushes light things ahead of itself.
class Pusher : public Component, public WalkerListener {
public:
    void OnBump(const Bump& bump) override {
        auto body = bump.other.AttachedTo();
        if (!body || bump.direction.y < -0.3f) return;
        ++bumps;
        body->Push({bump.direction.x * 1.1f, 0, bump.direction.z * 1.1f}, PushKind::Impulse);
    }
    int bumps = 0;
};

TEST_F(WalkerTest, TellsWhomItRunsInto) {
    Floor();
    auto box = Thing("Box", {0, 0.4f, 3}, {0.8f, 0.8f, 0.8f}, Form::Box, 5);
    auto walker = PutOn({0, 0.05f, 0});
    auto pusher = walker->Owner().Add<Pusher>();
    for (int i = 0; i < 200; ++i) {
        Walk(*walker, {0, 0, 2}, 0.01f);
        RunFrame();
    }
    EXPECT_GT(pusher->bumps, 3);
    EXPECT_GT(box->Owner().Position().z, 3.3f);
    EXPECT_LT(walker->Owner().Position().z, box->Owner().Position().z - 0.6f);
}

/// This includes things that can't be moved and things that push the walker, which stop just before they
/// touch.
TEST_F(WalkerTest, WhatItTouchesHearsOfThatOnce) {
    enum Kind { Wall, Kinematic, Heavy };
    for (auto [pictures, kind, isPushed] : {std::tuple{20, Wall, false},
                                            {50, Wall, false},
                                            {20, Kinematic, false},
                                            {50, Heavy, false},
                                            {20, Wall, true},
                                            {50, Wall, true},
                                            {20, Kinematic, true},
                                            {50, Kinematic, true}}) {
        SCOPED_TRACE(
            Format("{0} pictures a second, kind {1}, is pushed: {2}", pictures, int{kind}, isPushed));
        PhysicsBed bed(pictures);
        bed.Floor();
        auto thing = bed.Make("Thing", {0, 0.5f, 2});
        bed.AddSolid(*thing);
        if (kind != Wall) thing->Add<Body>()->SetMass(5000);
        if (kind != Wall) thing->Find<Body>()->SetKinematic(kind == Kinematic);
        auto ear = thing->Add<Ear>();
        thing->SetActive(true);
        auto walker = bed.Make("Walker", {0, 0.02f, 0})->Add<Walker>();
        walker->Owner().SetActive(true);
        auto go = [&](float way, float seconds) {
            for (auto length = 1 / static_cast<float>(pictures); seconds > 0; seconds -= length) {
                bed.RunFrame();
                if (isPushed) thing->SetPosition(thing->Position() - Vector3{0, 0, way * length / 4});
                walker->Move({0, -15 * length, isPushed ? 0 : way * length});
            }
        };
        auto hits = [&] {
            return std::ranges::count(ear->hits, walker, [](auto& hit) { return hit.other.Get(); });
        };
        go(2, 4);
        EXPECT_EQ(hits(), 1);
        EXPECT_GT(ear->touching, 50);
        EXPECT_EQ(walker->Owner().Position().z < -0.2f, isPushed);
        go(-2, 1);
        go(2, 3);
        EXPECT_EQ(hits(), 2);
    }
}

TEST_F(WalkerTest, GetsPushedByACarThatHardlySlows) {
    Floor();
    auto walker = PutOn({0, 0.02f, 5});
    walker->Owner().Add<Ear>();
    auto car = Thing("Car", {0, 0.6f, 0}, {1.8f, 1, 4}, Form::Box, 1500);
    car->SetVelocity({0, 0, 10});
    Pass(0.6f);
    EXPECT_GT(walker->Owner().Position().z, 5.5f);
    EXPECT_GT(car->Velocity().z, 5);
    EXPECT_THAT(Ear::Taken(), testing::ElementsAre("Walker hits Car"));
}

/// This happens when a car has pressed the walker against a house.
TEST_F(WalkerTest, GetsOutOfAGapNarrowerThanHimself) {
    constexpr float Wall = 4.5f;
    Floor();
    Standing("Wall", {0, 2, Wall + 0.5f}, {20, 4, 1});
    for (auto gap : {0.3f, 0.4f, 0.45f, 0.5f}) {
        for (auto turn : {0.0f, 10.0f, 15.0f, 40.0f}) {
            auto car = Standing("Car", {}, {1.8f, 1, 4});
            car->Owner().SetRotation(Quaternion::AngleAxis(turn, {0, 1, 0}));
            auto corner = car->Owner().ToWorld().Apply({-0.9f, 0, 2});
            car->Owner().SetPosition({-corner.x, 0.6f, Wall - gap - corner.z});
            auto walker = PutOn({0, 0.02f, Wall - gap / 2});
            auto isOut = false;
            for (auto speed : {3.0f, -3.0f}) {
                Walk(*walker, {speed, 0, 0}, 1.5f);
                isOut |= std::abs(walker->Owner().Position().x) > 2;
            }
            EXPECT_TRUE(isOut) << gap << " m, " << turn << " degrees";
            car->Owner().DestroyNow();
            walker->Owner().DestroyNow();
        }
    }
}

/// A person may get up under a bus or under the arm of an excavator.
TEST_F(WalkerTest, LeavesALowCeilingSideways) {
    auto ground = Floor();
    ground->form = Form::Mesh;
    ground->mesh = Mesh::Of(Shape::Box);
    ground->Owner().SetLocalScale({200, 1, 200});
    ground->Reshape();
    for (auto height : {0.3f, 0.7f, 1.1f, 1.7f}) {
        for (auto aside : {0.0f, 0.4f, 1.2f}) {
            auto ceiling = Standing("Ceiling", {0, height + 1.5f, 0}, {2.5f, 3, 10});
            auto walker = PutOn({aside, 0.02f, 0});
            auto lowest = 0.0f;
            for (int i = 0; i < 180; ++i) {
                Walk(*walker, {i < 30 ? 0.0f : 2.0f, 0, 0}, 0.01f);
                lowest = std::min(lowest, walker->Owner().Position().y);
            }
            EXPECT_GT(lowest, -0.01f) << height << " m, " << aside;
            EXPECT_GT(walker->Owner().Position().x, 2) << height << " m, " << aside;
            EXPECT_LT(walker->Owner().Position().y, 0.1f) << height << " m, " << aside;
            ceiling->Owner().DestroyNow();
            walker->Owner().DestroyNow();
        }
    }
}

TEST_F(WalkerTest, IsNoticedByZonesAndRays) {
    Floor();
    Zone("Zone", {0, 1, 5}, {2, 2, 2})->Owner().Add<Ear>();
    auto walker = PutOn({0, 0.02f, 0});
    for (int i = 0; i < 200; ++i) {
        Walk(*walker, {0, 0, 3}, 0.01f);
        RunFrame();
    }
    EXPECT_THAT(Ear::Taken(), testing::ElementsAre("Zone meets Walker", "Zone leaves Walker"));
    auto hit = physics.Cast({walker->Owner().Position() + Vector3{5, 1, 0}, {-1, 0, 0}, 10});
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->collider, walker);
    walker->SetEnabled(false);
    EXPECT_FALSE(walker->Move({1, 0, 0}));
}

}  // namespace
}  // namespace platform
