#include <cmath>

#include "game/shell/hud/IndicatorHintArrow.h"
#include "game/shell/hud/ShowIndicator.h"
#include "game/world/bots/TrafficController.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/controls/GameInput.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/input/Input.h"
#include "platform/physics/Body.h"
#include "platform/render/Camera.h"
#include "platform/resources/Resources.h"
#include "tests/game/town/Hands.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

class GuidanceTest : public TownTest {
protected:
    static float Yaw(const SceneObject& object) {
        auto ahead = object.Rotation() * Vector3{0, 0, 1};
        return std::atan2(ahead.x, ahead.z);
    }
};

/// The way leads past corners, fences, kerbs and steps that are too high.
TEST_F(GuidanceTest, WhoFollowsTheArrowArrives) {
    ASSERT_TRUE(app.Start("Workbench/Drive"));
    World::Current().FindAny<TrafficController>()->count = 0;
    auto& player = *Player::Instance->Get();
    auto arrow = player.Owner().FindBelow<IndicatorHintArrow>(true);
    auto point = World::Current().Create("Point")->Add<ShowIndicator>();
    point->priority = 1;
    constexpr float Near = 2.5f;
    auto left = [&] { return (Hands::Place() - point->Owner().Position()).Length(); };
    constexpr struct {
        Vector3 from, to;
        int seconds;
    } Ways[] = {{{-191.8f, 0.3f, -269.5f}, {-134.9f, 0.2f, -259.3f}, 45},
                {{113.1f, 0.3f, -82.3f}, {167.3f, 0.2f, -162.6f}, 50},
                {{23.7f, 0.3f, 13.5f}, {8.5f, 0.2f, -74.7f}, 75},
                {{-20.1f, 0.3f, -60.3f}, {27.6f, 0.2f, -102.1f}, 50},
                {{58.9f, 0.3f, 186.7f}, {-45.5f, 0.2f, 150.4f}, 50},
                {{302.9f, 0.3f, -246.9f}, {219.9f, 0.2f, -154.6f}, 130},
                {{298.1f, 0.3f, -119.2f}, {405, 0.2f, -150}, 60},
                {{249.3f, 0.3f, 294.5f}, {206.3f, 0.2f, 179}, 60},
                // From the water on either side of the pier to the pier's end
                {{-200, -0.5f, 52}, {-240, 0.2f, 36.6f}, 90},
                {{-186, -0.5f, 33}, {-240, 0.2f, 36.6f}, 90},
                // From the river below a bridge
                {{112, -1.3f, -182.4f}, {88.9f, 0.2f, -145.9f}, 60}};
    for (auto& [from, to, seconds] : Ways) {
        player.Teleport(from);
        point->Owner().SetPosition(to);
        Pass(600ms);
        for (int looks = 0; looks < 10 * seconds && left() > Near; ++looks) {
            auto& camera = CameraManager::Ins->Get()->GetActiveCamera()->Owner();
            auto angle = Yaw(arrow->Owner()) - Yaw(camera);
            GameInput::Ins->Get()->ChangelMoveInput({std::sin(angle), std::cos(angle)});
            Pass(100ms);
        }
        EXPECT_LT(left(), Near) << "from " << from.x << ' ' << from.z << ", stands at " << Hands::Place().x
                                << ' ' << Hands::Place().z;
    }
}

/// In both places, one way leads south and another one doesn't. The arrow must show the other one.
TEST_F(GuidanceTest, TheArrowLeadsPastYardsButNotFarRound) {
    ASSERT_TRUE(app.Start("Workbench/Drive"));
    auto& player = *Player::Instance->Get();
    auto& ahead = player.Owner().FindBelow<IndicatorHintArrow>(true)->dir;
    auto point = World::Current().Create("Point")->Add<ShowIndicator>();
    point->priority = 1;
    constexpr struct {
        Vector3 from, to;
        const char* south;
    } Ways[] = {
        {{84.7f, 0.3f, -54}, {115.4f, 0.2f, -90}, "a yard with a gate; players don't find its narrow exit"},
        {{-72.7f, 0.3f, -93.8f}, {-29.9f, 0.2f, -67.4f}, "along the streets, which is twice as long"}};
    for (auto& [from, to, south] : Ways) {
        point->Owner().SetPosition(to);
        player.Teleport(from);
        Pass(1s);
        EXPECT_GT(ahead.z, -0.2f) << south;
    }
}

/// The player zigzags and leaves the way again and again. The arrow must not point through the houses then.
TEST_F(GuidanceTest, TheArrowStaysCalmWhileAWalkerZigzags) {
    ASSERT_TRUE(app.Start("Workbench/Drive"));
    auto& player = *Player::Instance->Get();
    auto& ahead = player.Owner().FindBelow<IndicatorHintArrow>(true)->dir;
    auto point = World::Current().Create("Point")->Add<ShowIndicator>();
    point->priority = 1;
    point->Owner().SetPosition({226.8f, 0.2f, -329.9f});
    player.Teleport({379.1f, 0.3f, -209.2f});
    Pass(1s);
    auto before = ahead;
    for (int looks = 0; looks < 100; ++looks) {
        auto angle = Yaw(CameraManager::Ins->Get()->GetActiveCamera()->Owner());
        auto way = std::atan2(ahead.x, ahead.z) - angle + (looks / 20 % 2 ? 1.5f : -1.5f);
        GameInput::Ins->Get()->ChangelMoveInput({std::sin(way), std::cos(way)});
        Pass(100ms);
        EXPECT_GT(Dot(std::exchange(before, ahead), ahead), 0) << Hands::Place().x << ' ' << Hands::Place().z;
    }
}

/// The arrow first wants him to turn round, and later to go on in his direction. It must not point at
/// the houses in between, as it once did.
TEST_F(GuidanceTest, WhoDrivesOnAgainstTheArrowSeesItTurnOnce) {
    ASSERT_TRUE(app.Start("Workbench/Drive"));
    World::Current().FindAny<TrafficController>()->count = 0;
    auto& player = *Player::Instance->Get();
    auto car = World::Current().Copy(*Resources::Current().LoadTemplate("Game/Vehicles/Sedan"));
    car->SetPosition({334.2f, 0.3f, -124});
    car->SetActive(true);
    player.Teleport({331, 0.3f, -124});
    Pass(500ms);
    player.playerInteraction->GetInVehicle(car->Find<VehicleSync>());
    Pass(3s);
    auto point = World::Current().Create("Point")->Add<ShowIndicator>();
    point->priority = 1;
    point->Owner().SetPosition({109.9f, 0.2f, -78.8f});
    Pass(1s);
    auto arrow = player.Owner().FindBelow<IndicatorHintArrow>(true);
    Input::Current().Press(Key::W);
    int turns = 0;
    for (auto before = arrow->dir; car->Position().z < -90; before = arrow->dir) {
        Pass(20ms);
        turns += Dot(before, arrow->dir) < 0.5f;
    }
    Input::Current().Release(Key::W);
    EXPECT_EQ(turns, 1);
}

/// Drives along a street with crossings, away from the goal. The arrow must not point back behind each
/// crossing, as it once did.
TEST_F(GuidanceTest, WhoDoesNotTurnRoundIsLedOn) {
    ASSERT_TRUE(app.Start("Workbench/Drive"));
    World::Current().FindAny<TrafficController>()->count = 0;
    auto& player = *Player::Instance->Get();
    constexpr Vector3 Street[] = {{101, 0.3f, -2}, {105, 0.3f, -60}, {105, 0.3f, -161}, {99, 0.3f, -295}};
    auto car = World::Current().Copy(*Resources::Current().LoadTemplate("Game/Vehicles/Sedan"));
    car->SetPosition(Street[0]);
    car->SetActive(true);
    player.Teleport(Street[0] + Vector3{-3, 0, 0});
    Pass(500ms);
    player.playerInteraction->GetInVehicle(car->Find<VehicleSync>());
    Pass(3s);
    auto point = World::Current().Create("Point")->Add<ShowIndicator>();
    point->priority = 1;
    point->Owner().SetPosition({-6, 0.2f, 63});
    auto arrow = player.Owner().FindBelow<IndicatorHintArrow>(true);
    car->Find<Body>()->SetKinematic(true);
    constexpr float Step = 0.24f;  // metres per frame: 43 km/h
    int turnsBack = 0;
    auto pointedBack = false;
    for (size_t i = 1; i < std::size(Street); ++i) {
        auto way = Normalized(Street[i] - Street[i - 1]);
        car->SetRotation(Quaternion::LookAlong(way));
        for (auto place = Street[i - 1]; Dot(Street[i] - place, way) > 0; place = place + way * Step) {
            car->SetPosition(place);
            Pass(20ms);
            auto pointsBack = Dot(arrow->dir, way) < -0.6f;
            turnsBack += pointsBack && !pointedBack;
            pointedBack = pointsBack;
        }
    }
    EXPECT_EQ(turnsBack, 1);
    EXPECT_FALSE(pointedBack);
}

}  // namespace
}  // namespace Game
