#include "game/world/people/FollowTransform.h"
#include "game/world/people/ThirdPersonController.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/cameras/CameraRig.h"
#include "platform/cameras/CameraStages.h"
#include "platform/core/Text.h"
#include "platform/navigation/Navigator.h"
#include "platform/render/Camera.h"
#include "tests/game/world/people/PeopleTest.h"

namespace Game {
namespace {

class ThirdPersonControllerTest : public PeopleTest {
protected:
    ThirdPersonControllerTest() { app.Advance(500ms); }
    SceneObject& player = MakePlayer().Owner();
};

TEST_F(ThirdPersonControllerTest, WalksAndTurnsByTheStick) {
    struct Case {
        Vector2 stick;
        float speed, turning;  // m/s, degrees per second
    };
    constexpr float Full = 2 * 57.29578f;
    for (auto& [stick, speed, turning] :
         {Case{{0, 0}, 0, 0}, Case{{0, 1}, 5.335f, 0}, Case{{0, -0.5f}, -1.5f, 0}, Case{{1, 0.2f}, 0, Full},
          Case{{0.9f, 0.35f}, 0.568f, 0.9f * Full}, Case{{0.3f, -0.5f}, -1.268f, 0.3f * 0.8f * Full}}) {
        input->ChangelMoveInput(stick);
        app.Advance(1s);
        auto place = player.Position();
        auto forward = player.Rotation() * Vector3{0, 0, 1};
        auto yaw = player.Rotation().ToEuler().y;
        app.Advance(20ms);
        EXPECT_NEAR(Dot(player.Position() - place, forward) / 0.02f, speed, 0.05f)
            << stick.x << " " << stick.y;
        EXPECT_NEAR(std::remainder(player.Rotation().ToEuler().y - yaw, 360) / 0.02f, turning, 1);
    }
    EXPECT_NEAR(player.Position().y, 0, 0.05f);
}

/// His hands are busy for as long as he can't walk. After that, nothing holds him.
TEST_F(ThirdPersonControllerTest, StandsWhileHePutsHandcuffsOnAndThenGoesWhereHeWants) {
    auto animator = player.Find<Animator>();
    auto own = player.Find<PlayerInteraction>();
    for (auto stick : {Vector2{0, 1}, {-0.7f, 0.7f}, {0.7f, 0.7f}, {0, -1}}) {
        input->ChangelMoveInput({0, 1});
        app.Advance(1s);
        auto ahead = player.Rotation() * Vector3{0, 0, 1};
        own->Handcuff(MakeBot(player.Position() + ahead * 1.5f).Find<PlayerInteraction>());
        input->ChangelMoveInput(stick);
        app.Advance(40ms);
        auto place = player.Position();
        for (int i = 0; i < 58; ++i) {
            app.Advance(100ms);
            ASSERT_EQ(animator->State(), "Handcuff") << i;
            ASSERT_EQ(animator->Get("Speed"), 0);
        }
        EXPECT_NEAR((player.Position() - place).Length(), 0, 0.05f);
        app.Advance(1200ms);
        EXPECT_GT((player.Position() - place).Length(), 1.5f) << stick.x << " " << stick.y;
    }
}

TEST_F(ThirdPersonControllerTest, AFingerTurnsTheViewAfterAimingWhileHePutHandcuffsOn) {
    input->ChangeBeatInput(true);  // he takes his melee weapon in hand
    app.Advance(100ms);
    input->ChangeBeatInput(false);
    player.Find<PlayerInteraction>()->Handcuff(MakeBot({0, 0, 1.5f}).Find<PlayerInteraction>());
    input->ChangelAimInput(true);
    app.Advance(1s);
    input->ChangelAimInput(false);
    app.Advance(8s);
    auto& yaw = player.Find<ThirdPersonController>()->_cameraTargetYaw;
    auto before = yaw;
    input->ChangeFullScreenLookInput({1, 0});
    app.Advance(200ms);
    EXPECT_GT(yaw - before, 10);
}

TEST_F(ThirdPersonControllerTest, PushesHisWayThroughEnemiesWhoHoldHimAtAWall) {
    auto wall = World::Current().CreateInactive("Wall");
    wall->SetPosition(player.Position() + Vector3{0, 1, -0.6f});
    wall->Add<Collider>()->size = {20, 4, 0.2f};
    wall->SetActive(true);
    player.Find<Health>()->UpdateHealth(1e6f);
    for (auto turn = -75.0f; turn <= 75; turn += 30) {
        auto aside = Quaternion::FromEuler({0, turn, 0}) * Vector3{0, 0, 1.5f};
        auto& enemy = Make("People/Boxer", player.Position() + aside);
        enemy.Owner().SetActive(true);
        enemy.playerAI->ChangeBotType(PlayerAI::BotTypeEnum::Boxer);
        enemy.playerAI->SetEnemyTarget(&player);
    }
    app.Advance(4s);
    auto place = player.Position();
    input->ChangelMoveInput({0, 1});
    app.Advance(5s);
    EXPECT_GT((player.Position() - place).Length(), 3);
}

TEST_F(ThirdPersonControllerTest, PushesPeopleEquallyFarAtAllFrameRates) {
    for (auto frame : {7ms, 50ms}) {
        auto start = player.Position() + player.Rotation() * Vector3{0, 0, 2};
        auto& bot = MakeBot(start).Owner();
        app.Advance(500ms);
        input->ChangelMoveInput({0, 1});
        for (auto left = 2000ms; left > 0ms; left -= frame) {
            app.Time().Advance(frame);
            app.BeginFrame();
            app.EndFrame();
        }
        input->ChangelMoveInput({});
        EXPECT_NEAR((bot.Position() - start).Length(), 0.9f, 0.3f);
        bot.DestroyNow();
    }
}

TEST_F(ThirdPersonControllerTest, PeopleMakeWayInANarrowPassage) {
    for (auto x : {-0.8f, 0.8f}) {
        auto wall = World::Current().CreateInactive("Wall");
        wall->SetPosition({x, 1, 0});
        wall->Add<Collider>()->size = {0.2f, 4, 20};
        wall->SetActive(true);
    }
    for (auto z : {1.0f, 1.8f, 2.6f}) {
        auto& passerby = Make("People/Passerby", {0, 0, z}).Owner();
        passerby.SetActive(true);
        passerby.Find<Navigator>()->GoTo(passerby.Position());
    }
    input->ChangelMoveInput({0, 1});
    app.Advance(3s);
    EXPECT_GT(player.Position().z, 6);
}

TEST_F(ThirdPersonControllerTest, WhoGetsIntoAVehicleWhileHeFallsSits) {
    auto& own = *player.Find<PlayerInteraction>();
    for (auto kind : {"Sedan", "Excavator"}) {
        auto& vehicle = *World::Current().Copy(*assets.LoadTemplate(Format("Game/Vehicles/{0}", kind)));
        auto car = vehicle.Find<VehicleSync>();
        for (auto falling : {100ms, 300ms}) {
            player.SetPosition({-3, 2, 0});
            app.Advance(falling);
            car ? own.GetInVehicle(car) : own.GetInVehicle(vehicle.Find<VehicleDriver>());
            app.Advance(2s);
            EXPECT_EQ(own._anim->State(), "Drive") << kind << ' ' << falling.count();
            own.StepOutAtOnce();
            app.Advance(1s);
        }
        vehicle.DestroyNow();
    }
}

TEST_F(ThirdPersonControllerTest, LooksTheSameWayWhenAimingBeginsAndEnds) {
    auto pivot = World::Current().Create("Pivot")->Add<FollowTransform>();
    auto controller = player.Find<ThirdPersonController>();
    controller->CameraTarget = pivot;
    player.SetRotation(Quaternion::FromEuler({0, 90, 0}));
    auto look = [&](float by) {
        input->MoveLook({by, 0});
        app.Advance(600ms);
        return pivot->Owner().Rotation().ToEuler().y;
    };
    auto yaw = look(0.3f);
    EXPECT_GT(yaw, 130);
    auto expectSameView = [&] {
        for (int i = 0; i < 30; ++i) {
            app.Advance(20ms);
            ASSERT_NEAR(pivot->Owner().Rotation().ToEuler().y, yaw, 1);
        }
    };
    input->ChangelAimInput(true);
    expectSameView();
    yaw = look(0.5f);
    input->ChangelAimInput(false);
    expectSameView();
    EXPECT_NEAR(player.Rotation().ToEuler().y, yaw, 3);
    input->ChangelAimInput(true);
    yaw = look(-0.5f);
    ResultsWindow::OnShowResultsWindowEvent.Raise();  // as when the last enemy has fallen
    expectSameView();
}

/// If his body stayed turned away from the view, a blow would turn him and swing the view round.
TEST_F(ThirdPersonControllerTest, StrikesWhereHeLooksRightAfterAimingAndWhileHeGetsUp) {
    auto pivot = World::Current().Create("Pivot")->Add<FollowTransform>();
    player.Find<ThirdPersonController>()->CameraTarget = pivot;
    auto strike = [&] {
        input->ChangeBeatInput(true);
        app.Advance(600ms);
        auto aside = player.Rotation().ToEuler().y - pivot->Owner().Rotation().ToEuler().y;
        EXPECT_NEAR(std::remainder(aside, 360.0f), 0, 3) << player.Find<Animator>()->State();
        input->ChangeBeatInput(false);
        app.Advance(1s);
    };
    input->ChangelAimInput(true);
    input->MoveLook({0.8f, 0});
    app.Advance(200ms);
    input->ChangelAimInput(false);
    strike();
    player.Find<Health>()->FallFromVehicle(1, {8, 0, 0});
    while (player.Find<Health>()->IsLying()) app.Advance(20ms);
    input->MoveLook({0.4f, 0});
    strike();
}

/// This must hold at low frame rates, too.
TEST_F(ThirdPersonControllerTest, RunsOnWhereOneHasAimed) {
    auto pivot = World::Current().Create("Pivot")->Add<FollowTransform>();
    player.Find<ThirdPersonController>()->CameraTarget = pivot;
    for (auto turned : {110.0f, -70.0f}) {
        player.SetRotation(Quaternion::FromEuler({0, turned, 0}));
        app.Advance(1s);
        auto run = [&](int frames) {
            for (int i = 0; i < frames; ++i) {
                app.Time().Advance(50ms);
                app.BeginFrame();
                app.EndFrame();
            }
            return pivot->Owner().Rotation().ToEuler().y;
        };
        input->ChangelAimInput(true);
        input->ChangelMoveInput({0, 1});
        input->MoveLook({0.5f, 0});
        auto yaw = run(20);
        input->ChangelAimInput(false);
        for (int i = 0; i < 20; ++i) EXPECT_NEAR(std::remainder(run(1) - yaw, 360.0f), 0, 1);
        EXPECT_NEAR(std::remainder(player.Rotation().ToEuler().y - yaw, 360.0f), 0, 1);
        input->ChangelMoveInput({});
    }
}

/// The player stands with his back to a wall, so the camera has no room behind him.
class AtAWall : public ThirdPersonControllerTest {
protected:
    AtAWall() {
        auto pivot = World::Current().Create("Pivot")->Add<FollowTransform>();
        player.Find<ThirdPersonController>()->CameraTarget = pivot;
        auto wall = World::Current().CreateInactive("Wall");
        wall->SetPosition({0, 2, -0.9f});
        wall->Add<Collider>()->size = {40, 8, 1};
        wall->SetActive(true);
        camera = World::Current().CreateInactive("Camera");
        camera->Add<Camera>();
        auto rig = camera->Add<CameraRig>();
        rig->target = &pivot->Owner();
        rig->stages = {std::make_shared<ThirdPersonStage>(), std::make_shared<StayBehindStage>()};
        camera->SetActive(true);
        app.Advance(1s);
    }
    static float Yaw(const SceneObject& object) {
        return std::remainder(object.Rotation().ToEuler().y, 360.0f);
    }
    Ref<SceneObject> camera;
};

TEST_F(AtAWall, HeRunsWhereTheKeysHaveTurnedHim) {
    for (auto rest : {0ms, 300ms, 4000ms}) {
        player.SetPosition({});
        player.SetRotation(Quaternion::FromEuler({0, 60, 0}));
        app.Advance(2s);
        input->ChangelMoveInput({-1, 0});
        app.Advance(500ms);
        input->ChangelMoveInput({});
        if (rest > 0ms) app.Advance(rest);
        auto turned = Yaw(player);
        input->ChangelMoveInput({0, 1});
        app.Advance(1s);
        EXPECT_NEAR(Yaw(player), turned, 1) << rest.count();
        EXPECT_NEAR(std::remainder(Yaw(*camera) - turned, 360.0f), 0, 5) << rest.count();
        input->ChangelMoveInput({});
    }
}

TEST_F(ThirdPersonControllerTest, TurnsAsFarAsTheMouseMovesAndRestsWithIt) {
    auto controller = player.Find<ThirdPersonController>();
    input->MoveLook({0.25f, 0});
    app.Advance(20ms);
    EXPECT_NEAR(controller->_cameraTargetYaw, 45, 0.1f);
    app.Advance(1s);
    EXPECT_NEAR(controller->_cameraTargetYaw, 45, 0.1f);
    controller->SetEnabled(false);  // as when he lies on the ground
    input->MoveLook({0.25f, 0});
    app.Advance(1s);
    controller->SetEnabled(true);
    app.Advance(20ms);
    EXPECT_NEAR(controller->_cameraTargetYaw, 45, 0.1f);
}

TEST_F(ThirdPersonControllerTest, AKerbDoesNotJoltThePicture) {
    auto pivot = World::Current().Create("Pivot")->Add<FollowTransform>();
    player.Find<ThirdPersonController>()->CameraTarget = pivot;
    auto kerb = World::Current().CreateInactive("Kerb");
    kerb->SetPosition({0, 0.075f, 54});
    kerb->Add<Collider>()->size = {9, 0.15f, 100};
    kerb->SetActive(true);
    app.Advance(100ms);
    auto before = pivot->Owner().Position().y, low = before;
    input->ChangelMoveInput({0, 1});
    for (int i = 0; i < 100; ++i) {
        app.Advance(20ms);
        auto now = pivot->Owner().Position().y;
        ASSERT_LT(std::abs(now - std::exchange(before, now)), 0.03f);
    }
    EXPECT_NEAR(before, low + 0.15f, 0.02f);
}

TEST_F(ThirdPersonControllerTest, WalksToWhereOneLooksAndTheViewStays) {
    auto pivot = World::Current().Create("Pivot")->Add<FollowTransform>();
    auto controller = player.Find<ThirdPersonController>();
    controller->CameraTarget = pivot;
    controller->_cameraTargetYaw = 270;
    app.Advance(1s);
    auto aside = [](const SceneObject& of) { return std::remainder(of.Rotation().ToEuler().y + 90, 360.0f); };
    input->ChangelMoveInput({0, 1});
    for (int i = 0; i < 50; ++i) {
        app.Advance(20ms);
        ASSERT_NEAR(aside(pivot->Owner()), 0, 1);
    }
    EXPECT_NEAR(aside(player), 0, 1);
    EXPECT_LT(player.Position().x, -3);
}

TEST_F(ThirdPersonControllerTest, StandsInFrontOfAWall) {
    auto wall = World::Current().CreateInactive("Wall");
    wall->SetPosition({0, 1, 2});
    wall->Add<Collider>()->size = {9, 3, 1};
    wall->SetActive(true);
    input->ChangelMoveInput({0, 1});
    app.Advance(2s);
    EXPECT_LT(player.Position().z, 1.3f);
    EXPECT_NEAR(player.Find<Animator>()->Get("Speed"), 0, 0.1f);
    player.SetRotation(Quaternion::FromEuler({0, 180, 0}));
    app.Advance(1s);
    EXPECT_NEAR(player.Find<Animator>()->Get("Speed"), 5.3f, 0.1f);
}

/// A player who gets out of a machine amid the rubble that it made must not be shut in.
TEST_F(ThirdPersonControllerTest, WadesThroughRubbleButNotThroughAHouse) {
    auto stone = World::Current().CreateInactive("Stone");
    stone->SetPosition({0, 1, 2});
    stone->SetLayer(Layers::ByName("Demolition"));
    stone->Add<Collider>()->size = {9, 2, 1};
    auto body = stone->Add<Body>();
    body->SetKinematic(true);
    stone->SetActive(true);
    input->ChangelMoveInput({0, 1});
    app.Advance(2s);
    EXPECT_LT(player.Position().z, 1.3f);
    body->SetKinematic(false);
    body->SetEnabled(false);  // rubble that has come to rest has no active body
    app.Advance(2s);
    EXPECT_GT(player.Position().z, 3);
}

/// Runs with frames of varying length: the picture must not shake, and feet on the ground must not
/// slide.
TEST_F(ThirdPersonControllerTest, RunsSmoothly) {
    auto pivot = World::Current().Create("Pivot")->Add<FollowTransform>();
    player.Find<ThirdPersonController>()->CameraTarget = pivot;
    input->ChangelMoveInput({0, 1});
    app.Advance(1s);
    auto& foot = *World::Current().FindByName("foot_l");
    auto wasDown = false;
    auto slid = 0.0f;
    auto ahead = pivot->Owner().Position() - player.Position();
    for (int i = 0; i < 100; ++i) {
        auto before = foot.Position();
        app.Time().Advance(i % 3 == 0 ? 33ms : 16ms);
        app.BeginFrame();
        app.EndFrame();
        ASSERT_LT((pivot->Owner().Position() - player.Position() - ahead).Length(), 0.002f);
        constexpr float OnGround = 0.14f;
        auto isDown = foot.Position().y < OnGround;
        if (isDown && wasDown) slid = std::max(slid, std::abs(foot.Position().z - before.z));
        wasDown = isDown;
    }
    EXPECT_GT(slid, 0);
    EXPECT_LT(slid, 0.025f);
}

}  // namespace
}  // namespace Game
