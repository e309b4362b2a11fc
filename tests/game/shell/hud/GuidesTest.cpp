#include "game/missions/MissionPath.h"
#include "game/shell/hud/HideIndicatorZone.h"
#include "game/shell/hud/IndicatorHintArrow.h"
#include "game/shell/hud/MiniMapModule.h"
#include "game/shell/hud/ShowIndicator.h"
#include "game/shell/stores/GarageController.h"
#include "game/world/bots/TrafficController.h"
#include "game/world/city/CityMap.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/people/Player.h"
#include "platform/canvas/ClipArea.h"
#include "platform/device/Screen.h"
#include "platform/navigation/Navigation.h"
#include "platform/physics/Body.h"
#include "platform/render/Camera.h"
#include "tests/game/shell/hud/HudTest.h"

namespace Game {
namespace {

class GuidesTest : public HudTest {
protected:
    static ShowIndicator& MakePoint(int32_t priority, const Vector3& place) {
        auto object = World::Current().CreateInactive("Point");
        object->SetPosition(place);
        auto point = object->Add<ShowIndicator>();
        point->priority = priority;
        object->SetActive(true);
        return *point;
    }

    void DriveOn(WalkGround ground, const Vector3& start) {
        auto squares = std::make_shared<DriveGround>();
        squares->Mark(*WalkMap::Bake(ground), start, DriveGround::Kind::Tight);
        ground.halfWidth = 1.5f;
        squares->Mark(*WalkMap::Bake(ground), start, DriveGround::Kind::Open);
        DriveGround::Current = driveGround = squares;
    }

    std::shared_ptr<const DriveGround> driveGround;
    MiniMapModule& map = *window->Owner().FindBelow<MiniMapModule>();
};

TEST_F(GuidesTest, TheArrowFollowsTheMostImportantPoint) {
    MakePlayer();
    auto arrow = World::Current().Create("Arrow")->Add<IndicatorHintArrow>();
    arrow->playerIndicator = World::Current().Create("Shown", &arrow->Owner());
    app.Advance(20ms);
    EXPECT_FALSE(arrow->playerIndicator->IsActive());
    MakePoint(1, {0, 0, -20});
    auto& nearer = MakePoint(2, {20, 0, 0});
    app.Advance(2s);
    EXPECT_TRUE(arrow->playerIndicator->IsActive());
    EXPECT_NEAR(arrow->Owner().Rotation().ToEuler().y, 90, 1);
    nearer.Owner().SetActive(false);
    app.Advance(2s);
    EXPECT_NEAR(arrow->Owner().Rotation().ToEuler().y, 180, 1);
    HideIndicatorZone::IsInHideZone = true;
    app.Advance(20ms);
    EXPECT_FALSE(arrow->playerIndicator->IsActive());
}

TEST_F(GuidesTest, TheArrowStaysWholeAndSmallBeforeACloseCamera) {
    MakePlayer();
    auto arrow = World::Current().Create("Arrow")->Add<IndicatorHintArrow>();
    arrow->Owner().SetPosition({0, 2.5f, 0});
    arrow->playerIndicator = World::Current().Create("Shown", &arrow->Owner());
    auto cameras = World::Current().Create("Cameras")->Add<CameraManager>();
    cameras->playerCamera = World::Current().Create("Eye")->Add<Camera>();
    auto& eye = cameras->playerCamera->Owner();
    MakePoint(1, {0, 0, 50});
    auto sizeFrom = [&](const Vector3& place) {
        eye.SetPosition(place);
        app.Advance(100ms);
        auto seen = arrow->playerIndicator->Position() - place;  // the arrow points along its z axis
        EXPECT_GT(seen.z, 1) << place.z;
        EXPECT_LT(seen.y / seen.z, 0.55f * std::tan(30 * DegreesToRadians)) << "behind the progress bar";
        return arrow->playerIndicator->LocalScale().x / seen.z;
    };
    auto usual = sizeFrom({0, 2.3f, -4.4f});
    EXPECT_LT(sizeFrom({0.75f, 1.6f, -2.1f}), 1.3f * usual) << "of who aims";
    EXPECT_LT(sizeFrom({0, 2.4f, -0.1f}), 1.3f * usual) << "with his back to a wall";
}

TEST_F(GuidesTest, TheArrowLeadsWalkersRoundHouses) {
    auto& player = MakePlayer();
    WalkGround ground;
    ground.AddBox(Matrix4::FromPose({0, -0.5f, 0}, {}, {80, 1, 80}));
    // The block reaches 10 m to the right.
    ground.AddBlock(Matrix4::FromPose({-10, 2, 10}, {}, {40, 6, 4}));
    Navigation::Current().map = WalkMap::Bake(ground);
    auto arrow = World::Current().Create("Arrow")->Add<IndicatorHintArrow>();
    arrow->calculateDir = true;  // as the arrow in the town does
    arrow->playerIndicator = World::Current().Create("Shown", &arrow->Owner());
    MakePoint(1, {0, 0, 20});
    auto yaw = [&] {
        app.Advance(2s);
        return std::remainder(arrow->Owner().Rotation().ToEuler().y, 360.0f);
    };
    EXPECT_NEAR(yaw(), 52, 6);
    player.Owner().SetPosition({8, 0, 7});
    EXPECT_GT(yaw(), 60) << "through the corner";
    player.Owner().SetPosition({});
    arrow->SetVehicleView(nullptr);
    EXPECT_NEAR(yaw(), 0, 1);
    arrow->SetPlayerView();
    player.Owner().SetPosition({14, 0, 20});
    EXPECT_NEAR(yaw(), -90, 1);
}

/// The goal lies behind a block of houses. One lane of the player's road leads away from it.
TEST_F(GuidesTest, TheArrowLeadsDriversAlongTheLanes) {
    auto& player = MakePlayer();
    auto traffic = World::Current().Create("Traffic")->Add<TrafficController>();
    auto lane = [&](std::vector<Vector3> points, std::vector<int32_t> next) {
        traffic->lanes.push_back({.points = std::move(points), .next = std::move(next)});
    };
    lane({{2, 0, 0}, {2, 0, 20}, {2, 0, 40}}, {2});
    lane({{-2, 0, 40}, {-2, 0, 20}, {-2, 0, 0}}, {});
    lane({{2, 0, 60}, {30, 0, 60}, {60, 0, 60}}, {3});
    lane({{60, 0, 40}, {60, 0, 20}, {60, 0, 0}}, {});
    auto arrow = World::Current().Create("Arrow")->Add<IndicatorHintArrow>();
    arrow->playerIndicator = World::Current().Create("Shown", &arrow->Owner());
    arrow->SetVehicleView(nullptr);
    MakePoint(1, {70, 0, 0});
    constexpr std::pair<Vector3, float> Cases[] = {
        {{0, 0, 0}, 6}, {{2, 0, 58}, 90}, {{60, 0, 58}, 180}, {{60, 0, 5}, 117}, {{66, 0, -25}, 9}};
    for (auto& [place, yaw] : Cases) {
        player.Owner().SetPosition(place);
        app.Advance(2s);
        EXPECT_NEAR(arrow->Owner().Rotation().ToEuler().y, yaw, 8) << place.x << ' ' << place.z;
    }
}

/// A fast driver needs 40 m to brake. Closer to the turn, the arrow follows the street, but doesn't
/// point to the turn after the next yet.
TEST_F(GuidesTest, TheArrowTellsFastDriversOfATurnInTime) {
    auto& player = MakePlayer();
    auto traffic = World::Current().Create("Traffic")->Add<TrafficController>();
    std::vector<Vector3> points;
    for (float z = 0; z < 200; z += 10) points.push_back({0, 0, z});
    for (float x = 0; x <= 200; x += 10) points.push_back({x, 0, 200});
    traffic->lanes.push_back({.points = points, .next = {}});
    auto car = World::Current().Create("Car");
    auto body = car->Add<Body>();
    auto arrow = World::Current().Create("Arrow")->Add<IndicatorHintArrow>();
    arrow->playerIndicator = World::Current().Create("Shown", &arrow->Owner());
    arrow->SetVehicleView(car);
    MakePoint(1, {200, 0, 200});
    app.Advance(20ms);
    auto yaw = [&](const Vector3& place, const Vector3& velocity) {
        player.Owner().SetPosition(place);
        body->SetVelocity(velocity);
        auto told = arrow->CalculateDirection();
        return std::atan2(told.x, told.z) / DegreesToRadians;
    };
    EXPECT_NEAR(yaw({0, 0, 60}, {0, 0, 24}), 0, 2);
    EXPECT_GT(yaw({0, 0, 145}, {0, 0, 24}), 25);
    EXPECT_NEAR(yaw({0, 0, 145}, {0, 0, 5}), 0, 2) << "he has time";
    EXPECT_NEAR(yaw({10, 0, 200}, {10, 0, 0}), 90, 2);
}

/// Seen from the neighbouring lane, a lamp hides most of the way.
TEST_F(GuidesTest, TheArrowIsCalmForDriversWhoPassALamp) {
    auto& player = MakePlayer();
    auto traffic = World::Current().Create("Traffic")->Add<TrafficController>();
    traffic->lanes.push_back({.points = {{0, 0, 0}, {0, 0, 50}, {0, 0, 100}}, .next = {}});
    auto arrow = World::Current().Create("Arrow")->Add<IndicatorHintArrow>();
    arrow->playerIndicator = World::Current().Create("Shown", &arrow->Owner());
    arrow->SetVehicleView(World::Current().Create("Car"));
    MakePoint(1, {0, 0, 100});
    WalkGround ground;
    ground.AddBox(Matrix4::FromPose({0, -0.5f, 50}, {}, {40, 1, 140}));
    ground.AddBlock(Matrix4::FromPose({2, 1, 49}, {}, {0.4f, 2, 0.4f}));
    Navigation::Current().map = WalkMap::Bake(ground);
    DriveOn(ground, {});
    for (float z = 30; z < 48; ++z) {
        player.Owner().SetPosition({4, 0, z});
        app.Advance(600ms);
        auto told = arrow->CalculateDirection();
        EXPECT_NEAR(std::atan2(told.x, told.z) / DegreesToRadians, -13, 6) << z;
    }
}

/// The way back round a block is shorter: slightly in one case, by far in the other.
TEST_F(GuidesTest, TheArrowSendsDriversBackOnlyWhereThatIsWorthIt) {
    auto& player = MakePlayer();
    auto traffic = World::Current().Create("Traffic")->Add<TrafficController>();
    std::vector<Vector3> round;
    for (float z = -60; z <= 60; z += 10) round.push_back({0, 0, z});
    for (float x = 10; x <= 100; x += 10) round.push_back({x, 0, 60});
    for (float z = 50; z >= -60; z -= 10) round.push_back({100, 0, z});
    for (float x = 90; x >= 0; x -= 10) round.push_back({x, 0, -60});
    traffic->lanes.push_back({.points = round, .next = {0}});
    auto arrow = World::Current().Create("Arrow")->Add<IndicatorHintArrow>();
    arrow->playerIndicator = World::Current().Create("Shown", &arrow->Owner());
    arrow->SetVehicleView(nullptr);
    auto& point = MakePoint(1, {100, 0, -10});
    auto yaw = [&] { return std::abs(std::remainder(arrow->Owner().Rotation().ToEuler().y, 360.0f)); };
    app.Advance(1s);
    EXPECT_LT(yaw(), 10);
    point.Owner().SetPosition({60, 0, -60});
    app.Advance(2s);
    EXPECT_GT(yaw(), 170);
    player.Owner().SetRotation(Quaternion::FromEuler({0, 180, 0}));
    player.Owner().SetPosition({0, 0, -20});
    point.Owner().SetPosition({100, 0, 10});
    app.Advance(2s);
    EXPECT_GT(yaw(), 170) << "he has turned round";
}

/// The nearest road lies behind the yard's wall.
TEST_F(GuidesTest, TheArrowLeadsDriversThroughTheGateOfAYard) {
    auto& player = MakePlayer({0, 0, 8});
    WalkGround ground;
    ground.AddBox(Matrix4::FromPose({0, -0.5f, 0}, {}, {120, 1, 120}));
    for (auto& [at, size] : {std::pair{Vector3{0, 1, 20}, Vector3{41, 2, 1}},
                             {{-20, 1, 0}, {1, 2, 41}},
                             {{20, 1, 0}, {1, 2, 41}},
                             {{-14, 1, -20}, {13, 2, 1}},
                             {{14, 1, -20}, {13, 2, 1}}})
        ground.AddBlock(Matrix4::FromPose(at, {}, size));
    Navigation::Current().map = WalkMap::Bake(ground);
    DriveOn(ground, player.Owner().Position());
    auto traffic = World::Current().Create("Traffic")->Add<TrafficController>();
    traffic->lanes.push_back({.points = {{-40, 0, 30}, {0, 0, 30}, {40, 0, 30}}, .next = {1}});
    traffic->lanes.push_back({.points = {{40, 0, 28}, {40, 0, 0}, {40, 0, -40}}, .next = {2}});
    traffic->lanes.push_back({.points = {{38, 0, -40}, {0, 0, -40}, {-40, 0, -40}}, .next = {}});
    auto arrow = World::Current().Create("Arrow")->Add<IndicatorHintArrow>();
    arrow->playerIndicator = World::Current().Create("Shown", &arrow->Owner());
    arrow->SetVehicleView(nullptr);
    MakePoint(1, {0, 0, 50});
    app.Advance(2s);
    EXPECT_NEAR(arrow->Owner().Rotation().ToEuler().y, 180, 20);
    player.Owner().SetPosition({14, 0, -16});
    app.Advance(2s);
    EXPECT_NEAR(arrow->Owner().Rotation().ToEuler().y, 255, 15) << "at the wall beside the gate";
    player.Owner().SetPosition({0, 0, 31});
    app.Advance(2s);
    EXPECT_NEAR(std::remainder(arrow->Owner().Rotation().ToEuler().y, 360.0f), 0, 8);
}

/// The road behind the player is nearer than the one that leads to the goal.
TEST_F(GuidesTest, TheArrowLeadsDriversOnOverAMeadow) {
    MakePlayer();
    WalkGround ground;
    ground.AddBox(Matrix4::FromPose({0, -0.5f, 0}, {}, {240, 1, 240}));
    Navigation::Current().map = WalkMap::Bake(ground);
    DriveOn(ground, {});
    auto traffic = World::Current().Create("Traffic")->Add<TrafficController>();
    traffic->lanes.push_back({.points = {{0, 0, -20}, {40, 0, -20}, {80, 0, -20}}, .next = {1}});
    traffic->lanes.push_back({.points = {{100, 0, 0}, {100, 0, 30}, {100, 0, 60}}, .next = {2}});
    traffic->lanes.push_back({.points = {{80, 0, 70}, {40, 0, 70}, {0, 0, 70}}, .next = {}});
    auto arrow = World::Current().Create("Arrow")->Add<IndicatorHintArrow>();
    arrow->playerIndicator = World::Current().Create("Shown", &arrow->Owner());
    arrow->SetVehicleView(nullptr);
    MakePoint(1, {0, 0, 100});
    app.Advance(2s);
    EXPECT_NEAR(std::remainder(arrow->Owner().Rotation().ToEuler().y, 360.0f), 0, 20);
}

TEST_F(GuidesTest, AFollowedWayGivesWayOnlyToAMuchShorterOne) {
    FollowedWay way;
    auto takes = [&](const std::vector<Vector3>& corners) {
        auto before = way.Ahead(5);
        way.Take({}, corners);
        return way.Ahead(5) != before;
    };
    way.Take({}, {{0, 0, 50}, {50, 0, 50}});
    EXPECT_FALSE(takes({{50, 0, 0}, {50, 0, 45}}));
    EXPECT_TRUE(takes({{50, 0, 0}, {50, 0, 20}}));
    way.Follow({-10, 0, 0});
    EXPECT_FALSE(way.IsLeft());
    way.Follow({-30, 0, 0});
    EXPECT_TRUE(way.IsLeft());
    EXPECT_TRUE(takes({{-30, 0, 50}, {90, 0, 90}}));
}

/// Follow() searches only the next 40 m of the way for the player's place. Behind a longer straight, it must
/// still find him, or the arrow would point back to the corner.
TEST_F(GuidesTest, AFollowedWayGoesOnBehindALongStraight) {
    FollowedWay way;
    way.Take({}, {{0, 0, 60}, {30, 0, 60}});
    for (float metres = 0; metres <= 90; ++metres) {
        auto place = metres < 60 ? Vector3{0, 0, metres} : Vector3{metres - 60, 0, 60};
        way.Follow(place);
        ASSERT_EQ(way.Nearest(), place);
    }
}

TEST_F(GuidesTest, TheMapShowsTheCityWhereItIs) {
    Resources::Current().Provide("city/places", assets.LoadText("city/places"));
    auto& city = CityMap::Current().picture;
    auto half = city.metres / 2;
    ASSERT_GT(half, 0);
    EXPECT_EQ(map.worldOffset, (Vector3{city.west + half, 0, city.north - half}));
    EXPECT_NEAR(Rectangle::Of(map.mapImage->Owner()).Size().x, city.metres * map.convertParameter, 0.5f);
}

TEST_F(GuidesTest, AFarMissionLiesOnTheRimOfTheMap) {
    auto at = map.worldOffset + Vector3{100, 0, 50};
    MakePlayer(at);
    MissionController::IsMissionInitialized = true;
    MissionPath::missionPosition = at + Vector3{0, 0, 500};
    app.Advance(20ms);
    auto place = [](const Ref<Image>& marker) { return Rectangle::Of(marker->Owner()).AnchoredPosition(); };
    auto player = place(map.playerMarker);
    EXPECT_NEAR(player.x, 100 * map.convertParameter, 0.01f);
    EXPECT_NEAR(player.y, 50 * map.convertParameter, 0.01f);
    EXPECT_EQ(place(map.mapImage), player * -1);
    EXPECT_NEAR(place(map.mainMissionMarker).y - player.y, map.maxMgn, 0.01f);
    EXPECT_LT(map.mainMissionMarker->Owner().LocalScale().y, 0.6f) << "as if it were in the next street";
    EXPECT_EQ(map.maxMgn, Rectangle::Of(map.Owner()).Size().y / 2);
    for (auto metres : {60.0f, 85.0f, 150.0f, 500.0f}) {
        MissionPath::missionPosition = at + Vector3{0, 0, metres};
        app.Advance(20ms);
        auto corners = Rectangle::Of(map.mainMissionMarker->Owner()).Corners();
        EXPECT_LE(corners[2].y, float(Screen::Current().Height())) << "cut off, " << metres << " m away";
    }
    MissionPath::missionPosition = at + Vector3{-200, 0, -500};
    app.Advance(20ms);
    EXPECT_NEAR(place(map.mainMissionMarker).y - player.y, -map.maxMgn, 0.01f);
}

TEST_F(GuidesTest, TheGaragesPinIsWholeOrHidden) {
    auto& player = MakePlayer(map.worldOffset);
    auto garage = World::Current().Create("Garage")->Add<GarageController>();
    auto& pin = map.garageMarker->Owner();
    for (auto clip = &pin; clip; clip = clip->Parent()) EXPECT_FALSE(clip->Find<ClipArea>()) << clip->Name();
    for (auto way : {Vector3{0, 0, 1}, {1, 0, 0}, {0, 0, -1}, {-1, 0, 0}}) {
        for (auto [metres, isOnMap] : {std::pair(0.0f, true), {40.0f, true}, {83.0f, true}, {85.0f, false}}) {
            garage->Owner().SetPosition(player.Owner().Position() + way * metres);
            app.Advance(20ms);
            EXPECT_EQ(pin.IsActive(), isOnMap) << metres;
            auto corners = Rectangle::Of(pin).Corners();
            EXPECT_LE(corners[2].y, float(Screen::Current().Height())) << metres;
            EXPECT_GE(corners[0].x, 0) << metres;
        }
    }
}

TEST_F(GuidesTest, WithoutPointsTheMapIsTurnedByHalfACircle) {
    map.firstWorldPoint = nullptr;
    auto at = map.WorldToMinMap(map.worldOffset + Vector3{10, 0, 0});
    EXPECT_NEAR(at.x, -10 * map.convertParameter, 0.01f);
    EXPECT_NEAR(at.y, 0, 0.01f);
}

}  // namespace
}  // namespace Game
