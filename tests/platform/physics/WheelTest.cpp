#include "platform/physics/Wheel.h"
#include "tests/platform/physics/PhysicsTest.h"

namespace platform {
namespace {

/// A car of 1500 kg, driven as a player would.
class CarTest : public PhysicsTest {
protected:
    void PutOnRoad(const Vector3& place = {0, 0.55f, 0}, const Vector3& euler = {}) {
        car = Make("Car", place);
        car->SetLocalEuler(euler);
        body = car->Add<Body>();
        body->SetMass(1500);
        body->SetMassCenter({0, -0.1f, 0});
        auto hull = AddSolid(*car, {1.8f, 0.9f, 4.4f});
        hull->center = {0, 0.2f, 0};
        hull->grip = 0.5f;
        for (auto [x, z] : {std::pair(-0.8f, 1.25f), {0.8f, 1.25f}, {-0.8f, -1.25f}, {0.8f, -1.25f}}) {
            auto object = Make("Wheel", {x, 0, z}, car);
            wheels.push_back(object->Add<Wheel>());
            wheels.back()->asideStiffness = 2;
            object->SetActive(true);
        }
        car->SetActive(true);
        for (auto wheel : wheels) wheel->brake = 2000;
        Pass(2);
    }

    /// Throttle and steering from -1 to 1, brake from 0 to 1.
    void Drive(float throttle, float brake, float steering) {
        auto speed = Speed();
        auto boost = 2 - std::min(speed / 25, 1.0f),
             fade = speed < 25 ? 1 : 1 - 0.5f * std::min((speed - 25) / 100, 1.0f);
        auto share = std::min(speed / 100, 1.0f);
        auto lock = 30 * (1 - 0.6f * share * share * (3 - 2 * share)) * steering;
        for (size_t i = 0; i < wheels.size(); ++i) {
            wheels[i]->motor = throttle * 500 * boost * fade;
            wheels[i]->brake = brake * 2000;
            wheels[i]->steering = i < 2 ? SteeringOf(lock, i == 0 ? 1 : -1) : 0;
        }
        RunFrame();
        lean = std::max(lean,
                        std::acos(std::min(1.0f, (car->Rotation() * Vector3{0, 1, 0}).y)) / DegreesToRadians);
    }
    static float SteeringOf(float lock, float side) {
        if (lock == 0) return 0;
        auto radius = 2.5f / std::tan(lock * DegreesToRadians);
        return std::atan(2.5f / (radius - side * 0.8f)) / DegreesToRadians;
    }
    void SetSpeed(float kilometresPerHour) {
        body->SetVelocity(car->Rotation() * Vector3{0, 0, kilometresPerHour / 3.6f});
    }
    float Speed() const { return body->Velocity().Length() * 3.6f; }
    int WheelsDown() const {
        return static_cast<int>(
            std::ranges::count_if(wheels, [](Wheel* wheel) { return wheel->IsGrounded(); }));
    }

    SceneObject* car = nullptr;
    Body* body = nullptr;
    std::vector<Wheel*> wheels;  ///< front ones first
    float lean = 0;              ///< the largest so far, in degrees
};

TEST_F(CarTest, StandsStillAndSleeps) {
    Floor();
    PutOnRoad();
    auto place = car->Position();
    EXPECT_EQ(WheelsDown(), 4);
    Pass(10);
    EXPECT_THAT(car->Position(), IsNear(place, 0.002f));
    EXPECT_TRUE(body->IsAsleep());
    Drive(1, 0, 0);
    EXPECT_FALSE(body->IsAsleep());
}

TEST_F(CarTest, StaysOnASlopeWithItsBrakes) {
    auto slope = Standing("Slope", {0, -0.5f, 0}, {100, 1, 100});
    slope->Owner().SetLocalEuler({-15, 0, 0});
    PutOnRoad({0, 0.6f, 0}, {-15, 0, 0});
    auto place = car->Position();
    Pass(10);
    EXPECT_THAT(car->Position(), IsNear(place, 0.05f));
    for (auto wheel : wheels) wheel->brake = 0;
    Pass(2);
    EXPECT_GT((car->Position() - place).Length(), 2);
}

TEST_F(CarTest, ReachesAndLosesSpeedLikeACar) {
    Standing("Road", {0, -0.5f, 0}, {1000, 1, 1000});
    PutOnRoad();
    int steps = 0;
    while (Speed() < 100 && steps < 1000) Drive(1, 0, 0), ++steps;
    EXPECT_NEAR(steps * 0.02f, 8.1f, 0.5f);
    EXPECT_LT(std::abs(car->Position().x), 0.1f);
    auto from = car->Position().z;
    while (Speed() > 0.5f && steps < 2000) Drive(0, 1, 0), ++steps;
    EXPECT_NEAR(car->Position().z - from, 39, 3);
    EXPECT_LT(lean, 4);
}

TEST_F(CarTest, TurnsInATightCircle) {
    Floor();
    PutOnRoad();
    float left = 0, right = 0;
    for (int i = 0; i < 1000; ++i) {
        Drive(std::clamp((14 - Speed()) * 0.2f, 0.0f, 1.0f), 0, 1);
        if (i < 300) continue;
        left = std::min(left, car->Position().x);
        right = std::max(right, car->Position().x);
    }
    EXPECT_NEAR(right - left, 10.8f, 1.2f);
    EXPECT_GT(right, 5);  // to the right
    EXPECT_EQ(WheelsDown(), 4);
}

TEST_F(CarTest, DoesNotRollOverInASlalom) {
    Standing("Road", {0, -0.5f, 0}, {2000, 1, 2000});
    PutOnRoad();
    SetSpeed(100);
    for (int i = 0; i < 500; ++i) {
        auto side = i / 37 % 2 ? 1.0f : -1.0f;
        Drive(std::clamp((100 - Speed()) * 0.2f, 0.0f, 1.0f), 0, side);
    }
    EXPECT_LT(lean, 15);
}

TEST_F(CarTest, KeepsItsCourseOverPlatesOnOneSide) {
    Standing("Road", {0, -0.5f, 0}, {2000, 1, 2000});
    PutOnRoad();
    for (int i = 0; i < 20; ++i)
        Standing("Plate", {i % 2 ? 0.8f : -0.8f, 0, 60.0f + i * 25}, {1.2f, 0.12f, 6});
    SetSpeed(200);
    for (int i = 0; i < 500; ++i) Drive(std::clamp((200 - Speed()) * 0.2f, 0.0f, 1.0f), 0, 0);
    EXPECT_LT(std::abs(car->Position().x), 8);
    EXPECT_LT(lean, 10);
}

TEST_F(CarTest, WheelsFindABodyThatComesLater) {
    Floor();
    PutOnRoad();
    body->Destroy();
    RunFrame();
    body = car->Add<Body>();
    body->SetMass(1500);
    Pass(2);
    EXPECT_EQ(body->Wheels().size(), 4u);
    EXPECT_EQ(WheelsDown(), 4);
}

TEST_F(CarTest, WheelsPushOnlyWhatTheyAreBelow) {
    Floor();
    PutOnRoad();
    for (auto wheel : wheels) wheel->Owner().SetParent(nullptr);
    Pass(2);
    EXPECT_TRUE(body->Wheels().empty());
    EXPECT_EQ(WheelsDown(), 0);
    EXPECT_LT(car->Position().y, 0.3f);  // without wheels, the car lies on the ground
    car->SetPosition({0, 0.55f, 0});
    for (auto wheel : wheels) wheel->Owner().SetParent(car);
    Pass(2);
    EXPECT_EQ(WheelsDown(), 4);
}

TEST_F(CarTest, SlidesOnIce) {
    auto ice = Standing("Ice", {0, -0.5f, 0}, {1000, 1, 1000});
    ice->grip = 0.1f;
    PutOnRoad();
    SetSpeed(50);
    auto from = car->Position().z;
    for (int i = 0; i < 250; ++i) Drive(0, 1, 0);
    EXPECT_GT(car->Position().z - from, 45);
}

TEST_F(CarTest, ShowsItsWheelsWhereTheyRoll) {
    Floor();
    PutOnRoad();
    SetSpeed(20);
    for (int i = 0; i < 20; ++i) Drive(0.3f, 0, 0.5f);
    auto shown = wheels[0]->Look();
    EXPECT_NEAR(shown.position.y, 0.35f, 0.03f);
    auto axle = car->Rotation().Inverse() * (shown.rotation * Vector3{1, 0, 0});
    EXPECT_NEAR(std::atan2(-axle.z, axle.x) / DegreesToRadians, wheels[0]->steering, 0.5f);
}

TEST_F(CarTest, StaysInTheWorldWhateverItsFileSays) {
    Floor();
    std::function<void()> mistakes[] = {[&] { wheels[0]->radius = wheels[1]->mass = 0; },
                                        [&] { car->Find<Collider>()->size = {}; }};
    for (auto& make : mistakes) {
        PutOnRoad();
        car->SetActive(false);
        make();
        car->SetActive(true);
        for (int i = 0; i < 100; ++i) Drive(i / 50, 0, 0.5f);
        EXPECT_LT(car->Position().Length(), 100);
        car->DestroyNow();
        wheels.clear();
    }
}

TEST_F(CarTest, StaysAwakeWhileItPushesAgainstAWall) {
    Floor();
    Standing("Wall", {0, 2, 5}, {20, 4, 1});
    PutOnRoad();
    for (int i = 0; i < 500; ++i) Drive(1, 0, 0);
    EXPECT_FALSE(body->IsAsleep());
    for (int i = 0; i < 250; ++i) Drive(0, 0, 0);
    EXPECT_TRUE(body->IsAsleep());
}

}  // namespace
}  // namespace platform
