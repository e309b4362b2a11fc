#include "game/demolition/SceneHelpers.h"
#include "game/demolition/spare/SpareHelpers.h"
#include "game/money/UpgradeController.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "platform/render/Particles.h"
#include "tests/game/demolition/DemolitionTest.h"

namespace Game {
namespace {

class SceneHelpersTest : public DemolitionTest {
protected:
    /// The angle by which the wheel has turned, in either direction.
    static float Turned(const Component& wheel) {
        auto up = wheel.Owner().LocalRotation() * Vector3{0, 1, 0};
        return std::atan2(up.z, up.y) * 180 / Pi;
    }
};

TEST_F(SceneHelpersTest, DebrisTouchesNothingBeforeItGoes) {
    Ref<SceneObject> stone = Make("Stone");
    auto collider = stone->Add<Collider>();
    Start(*stone->Add<DestroyObjects>());
    app.Advance(7900ms);
    EXPECT_TRUE(collider->IsActive());
    app.Advance(200ms);
    EXPECT_FALSE(collider->IsActive());
    app.Advance(1800ms);
    EXPECT_TRUE(stone);
    app.Advance(200ms);
    EXPECT_FALSE(stone);
}

TEST_F(SceneHelpersTest, WheelsTurnByTheWay) {
    auto cart = Make("Cart");
    auto wheel = Make("wheel", {}, cart)->Add<FakeWheel2>();
    auto drum = Make("drum", {}, cart)->Add<FakeWheel3>();
    wheel->Owner().SetActive(true), drum->Owner().SetActive(true);
    Start(*wheel), cart->SetActive(true);
    app.Advance(20ms);
    auto move = [&](const Vector3& way) {
        cart->SetPosition(cart->Position() + way);
        app.Advance(20ms);
    };
    move({0, 5, 0});
    EXPECT_NEAR(Turned(*wheel), 0, 0.01f);
    move({0, 0, 2.0734513f / 4});
    EXPECT_NEAR(Turned(*wheel), 90, 0.1f);
    move({0, 0, Pi / 4 - 2.0734513f / 4});  // in total a quarter of the drum's circumference
    EXPECT_NEAR(Turned(*drum), 90, 0.1f);
    move({0, 0, -Pi / 4});
    EXPECT_NEAR(Turned(*drum), 0, 0.1f);
}

TEST_F(SceneHelpersTest, PropsShrinkAsThePlayerComes) {
    auto player = Make("Hero")->Add<Player>();
    Player::Instance = player;
    auto prop = Make("Prop", {20, 0, 0});
    prop->SetLocalScale({2, 2, 2});
    Start(*prop->Add<ScaleOnProximity>());
    for (auto [x, size] : {std::pair{20.0f, 2.0f}, {10.0f, 1.5f}, {0.0f, 1.0f}, {50.0f, 2.0f}}) {
        prop->SetPosition({x, 0, 0});
        app.Advance(20ms);
        EXPECT_NEAR(prop->LocalScale().y, size, 1e-4f) << x;
    }
}

TEST_F(SceneHelpersTest, AnEffectPlaysAtEveryUpgrade) {
    auto effect = Make("Effect");
    auto particles = effect->Add<Particles>();
    particles->isLooping = false;
    particles->playsAtOnce = false;
    auto upgrade = effect->Add<UpgradeParticle>();
    upgrade->particleSystem = particles;
    Start(*upgrade);
    for (auto name : {"engine", "health"}) {
        EXPECT_FALSE(effect->IsActive());
        UpgradeController::OnUpgradeIncreased.Raise(name);
        EXPECT_TRUE(particles->IsPlaying());
        app.Advance(3s);
    }
    EXPECT_FALSE(effect->IsActive());
}

/// The event comes from a zone that isn't the machine's own.
TEST_F(SceneHelpersTest, AMachineIsSlowInAZone) {
    auto machine = Make("Machine", {0, 1, 0});
    auto body = machine->Add<Body>();
    body->hasWeight = false;
    machine->Add<Collider>();
    machine->Add<VehicleDriver>();
    machine->SetActive(true);
    auto mud = Make("Mud");
    Start(*mud->Add<TriggerDrag>());
    auto& zone = MakeStation<TriggerPassing>("Zone", {});
    zone.passingObjects = {nullptr, mud};
    Start(zone);
    app.Advance(100ms);
    EXPECT_EQ(body->drag, 3);
    machine->SetPosition({30, 1, 0});
    app.Advance(1200ms);
    EXPECT_EQ(body->drag, 0);
}

}  // namespace
}  // namespace Game
