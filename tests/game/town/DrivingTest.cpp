#include <algorithm>
#include <cmath>

#include "game/base/Remark.h"
#include "game/demolition/TransportingVehicleController.h"
#include "game/world/bots/AnimalController.h"
#include "game/world/city/CityMap.h"
#include "game/world/controls/CameraFollow.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/props/KinematicRigidbodyController.h"
#include "game/world/spare/VehicleWheel.h"
#include "game/world/vehicles/CarController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/TowTruck.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/input/Input.h"
#include "platform/models/ModelView.h"
#include "platform/physics/Body.h"
#include "platform/render/Camera.h"
#include "platform/render/MeshView.h"
#include "platform/resources/Resources.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

/// How vehicles react to the keys, on an endless car park above the city.
class DrivingTest : public TownTest {
protected:
    void SetUp() override {
        ASSERT_TRUE(app.Start("Workbench/Drive"));
        Pass(1s);
        auto ground = World::Current().CreateInactive("Ground");
        ground->SetPosition({0, 199.5f, 0});
        ground->Add<Collider>()->size = {3000, 1, 3000};
        ground->SetActive(true);
    }

    void Take(const std::string& kind) {
        constexpr Vector3 Start{0, 200.1f, 0};
        auto& player = *Player::Instance->Get();
        player.Teleport(Start + Vector3{-3, 0, 0});
        if (car) car->Destroy();
        car = World::Current().Copy(*Resources::Current().LoadTemplate("Game/Vehicles/" + kind));
        car->SetPosition(Start);
        car->SetActive(true);
        Pass(500ms);
        auto& own = *player.playerInteraction;
        auto seats = car->Find<VehicleSync>();
        seats ? own.GetInVehicle(seats) : own.GetInVehicle(car->Find<VehicleDriver>());
        Pass(2s);
        ASSERT_TRUE(seats ? bool(seats->_seats[0].PlayerSitting()) : bool(own._myVehicleDriver()));
    }

    /// Creates an object at a position relative to where cars start.
    SceneObject* Place(const char* name, const Vector3& at, const Vector3& size) {
        auto thing = World::Current().CreateInactive(name);
        thing->SetPosition(Vector3{0, 200, 0} + at);
        thing->Add<Collider>()->size = size;
        thing->SetActive(true);
        return thing;
    }

    /// Puts a wall close to each side of the car. Returns the object that holds the walls.
    SceneObject* WallIn() const {
        constexpr float Gap = 0.2f, Thickness = 1, Height = 4;  // metres
        Vector3 lower, upper;                                   // relative to the car
        for (auto part : car->FindAllBelow<Collider>()) {
            if (part->isZone) continue;
            auto extent = part->WorldExtent();
            auto least = extent.lower - car->Position(), most = extent.upper - car->Position();
            lower = {std::min(lower.x, least.x), 0, std::min(lower.z, least.z)};
            upper = {std::max(upper.x, most.x), 0, std::max(upper.z, most.z)};
        }
        auto walls = World::Current().CreateInactive("Walls");
        walls->SetPosition(car->Position());
        auto place = [&](const Vector3& center, const Vector3& size) {
            auto wall = walls->Add<Collider>();
            wall->center = center;
            wall->size = size;
        };
        auto middle = (lower + upper) * 0.5f, room = upper - lower;
        constexpr float Away = Gap + Thickness / 2;
        place({middle.x, 0, lower.z - Away}, {room.x + 4, Height, Thickness});
        place({middle.x, 0, upper.z + Away}, {room.x + 4, Height, Thickness});
        place({lower.x - Away, 0, middle.z}, {Thickness, Height, room.z + 4});
        place({upper.x + Away, 0, middle.z}, {Thickness, Height, room.z + 4});
        walls->SetActive(true);
        return walls;
    }

    float Speed() const { return car->Find<Body>()->Velocity().Length() * 3.6f; }  // km/h
    float Heading() const {
        auto ahead = car->Rotation() * Vector3{0, 0, 1};
        return std::atan2(ahead.x, ahead.z) / DegreesToRadians;
    }
    /// The direction in which the player looks, in degrees.
    static float ViewHeading() {
        auto ahead = CameraManager::Ins->Get()->GetActiveCamera()->Owner().Rotation() * Vector3{0, 0, 1};
        return std::atan2(ahead.x, ahead.z) / DegreesToRadians;
    }
    /// Seconds until the car reaches this speed.
    float SpeedUp(float speed) {
        Input::Current().Press(Key::W);
        float seconds = 0;
        for (; Speed() < speed && seconds < 20; seconds += 0.02f) Pass(20ms);
        return seconds;
    }

    /// Whether the car shines where its model has this material, from near and from afar.
    bool IsLit(std::string_view material) const {
        return std::ranges::any_of(car->FindAllBelow<MeshView>(), [&](MeshView* view) {
            for (size_t i = 0; i < view->MaterialCount(); ++i) {
                auto isPainted = [&](const MeshVertex& vertex) { return vertex.material == i; };
                auto shown = view->MaterialAt(i);
                if (shown && shown->name == material && shown->glow > 1 && view->farMesh &&
                    std::ranges::any_of(view->Shown()->vertices, isPainted) &&
                    std::ranges::any_of(view->farMesh->vertices, isPainted))
                    return true;
            }
            return false;
        });
    }

    struct Bend {
        float held = 0, later = 0;  ///< degrees turned while the key was down, and in the two seconds after
        float speed = 0;            ///< at the end
        float tilt = 1;             ///< the smallest y of the car's up direction; 1 is upright
    };
    Bend Turn(Key key, float seconds) {
        Bend bend;
        auto heading = Heading();
        auto turn = [&](float length) {
            float degrees = 0;
            for (float t = 0; t < length; t += 0.02f) {
                Pass(20ms);
                degrees += std::remainder(Heading() - std::exchange(heading, Heading()), 360.0f);
                bend.tilt = std::min(bend.tilt, (car->Rotation() * Vector3{0, 1, 0}).y);
            }
            return degrees;
        };
        Input::Current().Press(key);
        bend.held = turn(seconds);
        Input::Current().Release(key);
        bend.later = turn(2);
        bend.speed = Speed();
        Input::Current().Release(Key::W);
        return bend;
    }

    Ref<SceneObject> car;
};

/// The car is drawn through whatever hides it. Its driver must be drawn with it, or it shines through him.
TEST_F(DrivingTest, CarDoesntShineThroughItsDriver) {
    Take("Sedan");
    EXPECT_TRUE(std::ranges::all_of(car->FindAllBelow<MeshView>(), &MeshView::IsFollowed));
    EXPECT_TRUE(std::ranges::all_of(Player::Instance->Get()->Owner().FindAllBelow<MeshView>(),
                                    &MeshView::IsFollowed));
    Player::Instance->Get()->playerInteraction->InstantExitVehicle();
    Pass(20ms);
    EXPECT_TRUE(std::ranges::none_of(car->FindAllBelow<MeshView>(), &MeshView::IsFollowed));
}

/// The load's meshes are created only when the truck is loaded, with the player at the wheel.
TEST_F(DrivingTest, TruckDoesntShineThroughItsLoad) {
    Take("Truck");
    for (auto cargo : {CargoType::Rubble, CargoType::BuildingMaterials}) {
        auto& truck = *car->Find<TransportingVehicleController>();
        truck.ClearCargo("");
        ASSERT_TRUE(truck.LoadCargo(cargo, 8));
        Pass(1s);
        auto load = car->FindChild(cargo == CargoType::Rubble ? "bed/rubble" : "bed/materials");
        auto pieces = load->FindAllBelow<MeshView>();
        EXPECT_GT(pieces.size(), 4);
        EXPECT_TRUE(std::ranges::all_of(pieces, &MeshView::IsFollowed)) << cargo;
    }
}

TEST_F(DrivingTest, EveryVehicleIsQuickToSteerAndForgives) {
    for (auto kind : {"Sedan", "Taxi", "Hatchback", "Pickup", "Offroad", "Van", "Sports", "Police",
                      "Delivery", "Ambulance", "Bus", "FireEngine", "Scooter"}) {
        SCOPED_TRACE(kind);
        ASSERT_NO_FATAL_FAILURE(Take(kind));
        EXPECT_LT(SpeedUp(60), 8);
        auto tap = Turn(Key::D, 0.2f);
        EXPECT_GT(tap.held + tap.later, 4);
        EXPECT_LT(tap.held + tap.later, 15);

        ASSERT_NO_FATAL_FAILURE(Take(kind));
        SpeedUp(50);
        Input::Current().Release(Key::W);
        Pass(2500ms);
        EXPECT_LT(Speed(), 3) << "nobody holds the wheel";

        Bend bends[2];
        for (int side = 0; side < 2; ++side) {
            ASSERT_NO_FATAL_FAILURE(Take(kind));
            SpeedUp(60);
            bends[side] = Turn(side == 0 ? Key::D : Key::A, 1);
            EXPECT_GT(std::abs(bends[side].held), 35);
            EXPECT_LT(std::abs(bends[side].later), 50) << "it spins";
            EXPECT_GT(bends[side].speed, 50);
            EXPECT_GT(bends[side].tilt, 0.95f);
        }
        EXPECT_NEAR(bends[0].held, -bends[1].held, 3);
    }
}

TEST_F(DrivingTest, EveryVehicleLightsItsLampsToBrakeAndReverse) {
    for (std::string kind : {"Sedan", "Taxi", "Hatchback", "Pickup", "Offroad", "Van", "Sports", "Police",
                             "Delivery", "Ambulance", "Bus", "FireEngine", "Scooter", "Truck", "SkidSteer",
                             "RoadRoller", "Bulldozer", "RockBiter", "Excavator"}) {
        SCOPED_TRACE(kind);
        ASSERT_NO_FATAL_FAILURE(Take(kind));
        SpeedUp(10);
        EXPECT_FALSE(IsLit("lamp_brake"));
        Input::Current().Release(Key::W);
        Input::Current().Press(Key::S);
        Pass(60ms);
        EXPECT_TRUE(IsLit("lamp_brake"));
        EXPECT_FALSE(IsLit("lamp_reverse"));
        Pass(4s);
        EXPECT_FALSE(IsLit("lamp_brake"));
        EXPECT_EQ(IsLit("lamp_reverse"), kind != "Scooter");
        Input::Current().Release(Key::S);
        Pass(4s);
        EXPECT_FALSE(IsLit("lamp_brake") || IsLit("lamp_reverse"));
    }
}

TEST_F(DrivingTest, CarsCrawlInTheSea) {
    ASSERT_NO_FATAL_FAILURE(Take("Sports"));
    auto& map = CityMap::Current();
    ASSERT_LT(map.bed, map.water);
    Place("Bed", {0, map.bed - 200.5f, 5000}, {500, 1, 500});
    car->SetPosition({0, map.water, 5000});
    Pass(1s);
    Input::Current().Press(Key::W);
    Pass(5s);
    EXPECT_GT(Speed(), 10);
    EXPECT_LT(Speed(), 20);
}

TEST_F(DrivingTest, TheWayIntoEachSeatFitsIt) {
    for (auto kind : {"Sedan", "Taxi", "Hatchback", "Pickup", "Offroad", "Van", "Sports", "Police",
                      "Delivery", "Ambulance", "Bus", "FireEngine", "Scooter"}) {
        SCOPED_TRACE(kind);
        ASSERT_NO_FATAL_FAILURE(Take(kind));
        auto& player = *Player::Instance->Get();
        auto figure = player.Find<ModelView>();
        auto& seat = car->Find<VehicleSync>()->_seats[0];
        auto inSeat = [&](const char* part) {
            auto way = figure->Part(part)->Position() - seat.SeatPoint->Position();
            return seat.SeatPoint->Rotation().Inverse() * way;
        };
        for (auto hand : {"hand_l", "hand_r"}) {  // both hands hold the steering wheel or the handlebars
            EXPECT_NEAR(std::abs(inSeat(hand).x), 0.22f, 0.07f);
            EXPECT_NEAR(inSeat(hand).y, 0.26f, 0.1f);
            EXPECT_NEAR(inSeat(hand).z, 0.45f, 0.06f);
        }
        player.playerInteraction->GetOutVehicle();
        Pass(600ms);
        if (seat.Door) {
            auto turned = seat.DoorClosed.Inverse() * seat.Door->LocalRotation();
            EXPECT_GT(std::abs(turned.ToEuler().y), 60);
        }
        Pass(480ms);  // just before the player is put beside the car
        for (auto foot : {"foot_l", "foot_r"}) EXPECT_NEAR(figure->Part(foot)->Position().y, 200.09f, 0.12f);
        Pass(1s);
    }
}

TEST_F(DrivingTest, ACarOnItsRoofTurnsBackForItsDriver) {
    ASSERT_NO_FATAL_FAILURE(Take("Bus"));
    car->SetPosition(car->Position() + Vector3{0, 4, 0});
    car->SetRotation(Quaternion::FromEuler({0, 0, 180}));
    Pass(4s);
    EXPECT_GT((car->Rotation() * Vector3{0, 1, 0}).y, 0.95f);
    SpeedUp(20);
    EXPECT_GT(Speed(), 19);
}

TEST_F(DrivingTest, AScooterScrapesAlongAWallWithoutFalling) {
    ASSERT_NO_FATAL_FAILURE(Take("Scooter"));
    Place("Wall", {0, 2, 25}, {1, 4, 60})->SetRotation(Quaternion::FromEuler({0, 30, 0}));
    Input::Current().Press(Key::W);
    for (int i = 0; i < 300; ++i) {
        Pass(20ms);
        ASSERT_GT((car->Rotation() * Vector3{0, 1, 0}).y, 0.8f);
    }
    Input::Current().Release(Key::W);
}

TEST_F(DrivingTest, WhoIsPushedBackALittleGoesOnLookingAhead) {
    ASSERT_NO_FATAL_FAILURE(Take("Sedan"));
    auto camera = CameraManager::Ins->Get()->GetActiveCamera();
    auto looksAhead = [&] { return (camera->Owner().Rotation() * Vector3{0, 0, 1}).z > 0.9f; };
    for (int i = 0; i < 45; ++i) {
        car->Find<Body>()->SetVelocity({0, 0, -1.5f});
        Pass(20ms);
        ASSERT_TRUE(looksAhead());
    }
    Input::Current().Press(Key::S);
    Pass(2s);
    EXPECT_TRUE(looksAhead());
    Pass(3s);
    EXPECT_FALSE(looksAhead());
    Input::Current().Release(Key::S);
    Pass(1500ms);
    EXPECT_TRUE(looksAhead());
}

TEST_F(DrivingTest, ACornerSlipsPastALamp) {
    for (auto [kind, aside] : {std::pair{"Sedan", 0.95f}, {"Sedan", 0.75f}, {"Van", 0.95f}, {"Van", 0.75f}}) {
        SCOPED_TRACE(Format("{0}, {1} m from its middle", kind, aside));
        ASSERT_NO_FATAL_FAILURE(Take(kind));
        SpeedUp(60);
        auto lamp = World::Current().CreateInactive("Lamp");
        lamp->SetPosition(car->Position() + Vector3{aside, 2, 12});
        auto shape = lamp->Add<Collider>();
        shape->size = {0.3f, 4, 0.3f};
        shape->grip = 0;
        lamp->SetActive(true);
        Pass(2s);
        EXPECT_GT(car->Position().z, lamp->Position().z + 10);
        EXPECT_GT(Speed(), 40);
        EXPECT_LT(std::abs(Heading()), 8) << "it would cross the street";
        EXPECT_LT(std::abs(car->Position().x), 3);
        Input::Current().Release(Key::W);
        lamp->Destroy();
    }
}

TEST_F(DrivingTest, ACarSlidesAlongAHedge) {
    ASSERT_NO_FATAL_FAILURE(Take("Sedan"));
    Place("Hedge", {3, 0.5f, 50}, {0.9f, 1.2f, 100});
    car->SetRotation(Quaternion::FromEuler({0, 20, 0}));
    Input::Current().Press(Key::W);
    Pass(5s);
    EXPECT_GT(car->Position().z, 25);
    Input::Current().Release(Key::W);
}

TEST_F(DrivingTest, WhoSteersGetsFreeOfWhatStopsHim) {
    for (auto [aside, width, key] : {std::tuple{0.0f, 0.3f, Key::A},
                                     {0.0f, 0.3f, Key::D},
                                     {0.6f, 0.9f, Key::A},
                                     {-0.6f, 0.9f, Key::D}}) {
        SCOPED_TRACE(Format("{0} m wide, {1} m from its middle", width, aside));
        ASSERT_NO_FATAL_FAILURE(Take("Sedan"));
        auto thing = Place("Post", {aside, 1, 12}, {width, 3, width});
        Input::Current().Press(Key::W);
        Pass(1s);
        for (int i = 0; i < 200 && Speed() > 5; ++i) Pass(20ms);
        EXPECT_LT(Speed(), 5);
        Input::Current().Press(key);
        Pass(2s);
        Input::Current().Release(key);
        Pass(3s);  // the car had begun to slide past on the other side
        EXPECT_GT((car->Position() - thing->Position()).Length(), 8);
        Input::Current().Release(Key::W);
        thing->Destroy();
    }
}

/// Runs at 50 and at 20 frames per second. Without steering, the car stands at the wall and doesn't
/// bounce.
TEST_F(DrivingTest, WhoSteersGetsAwayFromAWall) {
    for (auto frame : {20ms, 50ms}) {
        for (auto [kind, turn, key] : {std::tuple{"Sedan", 0.0f, Key::A},
                                       {"Sedan", 25.0f, Key::A},
                                       {"Van", -25.0f, Key::D},
                                       {"Sedan", 0.0f, Key::None}}) {
            SCOPED_TRACE(Format("{0}, turned by {1}, {2} ms", kind, turn, frame.count()));
            ASSERT_NO_FATAL_FAILURE(Take(kind));
            car->SetRotation(Quaternion::FromEuler({0, turn, 0}));
            auto wall = Place("Wall", {0, 1, 6}, {40, 2, 0.5f});
            Input::Current().Press(Key::W);
            Pass(3s, frame);
            auto start = car->Position();
            if (key != Key::None) Input::Current().Press(key);
            Pass(3s, frame);
            if (key != Key::None) Input::Current().Release(key);
            Input::Current().Release(Key::W);
            auto way = car->Position() - start;
            EXPECT_EQ(way.Length() > 1.5f, key != Key::None) << way.Length();
            EXPECT_LT(std::abs(way.y), 0.1f);
            EXPECT_LT(car->Position().z, wall->Position().z) << "it went through";
            wall->Destroy();
        }
    }
}

/// The car must reverse in a straight line before it has room to turn.
TEST_F(DrivingTest, WhoSteersGetsOutOfADeadEnd) {
    for (auto key : {Key::A, Key::D}) {
        ASSERT_NO_FATAL_FAILURE(Take("Sedan"));
        std::vector<Ref<SceneObject>> walls{Place("End", {0, 1, 6}, {4, 2, 0.5f})};
        for (auto side : {-1.0f, 1.0f}) walls.push_back(Place("Side", {1.5f * side, 1, 2.5f}, {0.5f, 2, 7}));
        Input::Current().Press(Key::W);
        Pass(2s);
        auto start = car->Position();
        Input::Current().Press(key);
        auto isAway = false;
        for (int i = 0; i < 300 && !isAway; ++i) {
            Pass(20ms);
            isAway = (car->Position() - start).Length() > 2;
        }
        EXPECT_TRUE(isAway) << (car->Position() - start).Length();
        Input::Current().Release(key);
        Input::Current().Release(Key::W);
        for (auto& wall : walls) wall->Destroy();
    }
}

TEST_F(DrivingTest, WhoOnlyPushesSlidesPastCornersAndTrees) {
    for (auto [kind, aside, width] : {std::tuple{"Sedan", 5.5f, 10.0f},
                                      {"Sedan", 5.0f, 10.0f},
                                      {"Van", -5.3f, 10.0f},
                                      {"Van", 0.1f, 0.4f},
                                      {"Truck", 5.5f, 10.0f},
                                      {"Bulldozer", -5.5f, 10.0f}}) {
        SCOPED_TRACE(Format("{0} before a thing of {1} m, {2} m aside", kind, width, aside));
        ASSERT_NO_FATAL_FAILURE(Take(kind));
        auto thing = Place("House", {aside, 2, 20}, {width, 4, width});
        Input::Current().Press(Key::W);
        Pass(9s);
        Input::Current().Release(Key::W);
        EXPECT_GT(car->Position().z, 25);
        EXPECT_LT(std::abs(Heading()), 20) << "it would run into the next house";
        thing->Destroy();
    }
}

/// The player turns too early at a house's corner and keeps steering into it.
TEST_F(DrivingTest, NobodySticksToTheCornerThatHeBendsRound) {
    for (auto [overlap, turn] : {std::pair{0.2f, 10.0f}, {0.5f, 0.0f}, {0.5f, 10.0f}, {0.9f, 0.0f}}) {
        SCOPED_TRACE(Format("{0} m of it, turned by {1}", overlap, turn));
        ASSERT_NO_FATAL_FAILURE(Take("Police"));
        car->SetRotation(Quaternion::FromEuler({0, turn, 0}));
        auto house = Place("House", {5.95f - overlap, 2, 8}, {10, 4, 10});
        auto start = car->Position();
        Input::Current().Press(Key::W);
        Pass(500ms);
        Input::Current().Press(Key::D);
        Pass(2500ms);
        EXPECT_GT(car->Position().z - start.z, 1.7f);
        Input::Current().Release(Key::W);
        Input::Current().Release(Key::D);
        house->Destroy();
    }
}

/// The rubble of a fallen house gives way. Parts that still stand hold the vehicle.
TEST_F(DrivingTest, RubbleHoldsNobodyForLong) {
    for (auto kind : {"Sedan", "Bulldozer"}) {
        for (auto stands : {false, true}) {
            SCOPED_TRACE(Format("{0}, {1}", kind, stands ? "a wall" : "rubble"));
            ASSERT_NO_FATAL_FAILURE(Take(kind));
            auto stones = Place("Stones", {0, 1, 8}, {9, 2, 2});
            stones->SetLayer(Layers::ByName("Demolition"));
            auto body = stones->Add<Body>();
            body->SetMass(200000);
            body->SetKinematic(stands);
            Input::Current().Press(Key::W);
            Pass(6s);
            Input::Current().Release(Key::W);
            EXPECT_EQ(car->Position().z > 12, !stands) << car->Position().z;
            stones->Destroy();
        }
    }
}

/// Covers a pool on level ground and one on a slope, each with a house beside it.
TEST_F(DrivingTest, NobodyIsHeldInAPool) {
    int driven = 0, towed = 0;
    for (auto kind : {"Sedan", "Van", "Truck", "Bulldozer"}) {
        ASSERT_NO_FATAL_FAILURE(Take(kind));
        for (auto& pool : {Vector3{209.4f, 0.2f, 393}, {-17.7f, 0.8f, 196.6f}}) {
            for (float turn = 20; turn < 360; turn += 120) {
                SCOPED_TRACE(Format("{0} at {1}, turned by {2}", kind, pool.x, turn));
                car->SetPosition(pool);
                car->SetRotation(Quaternion::FromEuler({0, turn, 0}));
                car->Find<Body>()->SetVelocity({});
                car->Find<Body>()->SetTurning({});
                Pass(500ms);
                auto way = Key::W;
                auto away = [&] { return (car->Position() - pool).Length(); };
                int inVain = 0;
                for (int seconds = 0; away() < 5 && seconds < 20; ++seconds) {
                    auto before = car->Position();
                    Input::Current().Press(way);
                    Pass(1s);
                    Input::Current().Release(way);
                    auto isStuck = (car->Position() - before).Length() < 0.5f;
                    inVain += isStuck;
                    if (isStuck) way = way == Key::W ? Key::S : Key::W;
                }
                EXPECT_GT(away(), 5);
                EXPECT_LT(inVain, 5);
                ++(away() < 12 ? driven : towed);
            }
        }
    }
    EXPECT_GT(driven, 5 * towed);
}

/// A zone of deep water lies below the streets. When a vehicle's nose dips, its sensor reaches into it.
TEST_F(DrivingTest, NobodyIsTowedOutOfTheSeaInTheStreet) {
    ASSERT_NO_FATAL_FAILURE(Take("Sedan"));
    auto sea = Place("Sea", {0, -2.8f, 0}, {30, 4, 30});
    sea->Find<Collider>()->isZone = true;
    sea->Add<DeepWater>();
    car->Find<Body>()->SetKinematic(true);
    car->SetPosition(car->Position() + Vector3{0, 1, 0});
    car->SetRotation(Quaternion::FromEuler({25, 0, 0}));
    auto start = car->Position();
    Pass(3s);
    EXPECT_EQ(car->Position(), start);
}

TEST_F(DrivingTest, WhoPushesBothWaysInVainIsSetFree) {
    std::vector<std::string> told;
    auto remarks = Remark::OnRemark.Add([&](const std::string& key) { told.push_back(key); });
    ASSERT_NO_FATAL_FAILURE(Take("Van"));
    for (auto side : {-1.0f, 1.0f}) {
        Place("Wall", {0, 1, 4 * side}, {9, 2, 1});
        Place("Wall", {2 * side, 1, 0}, {1, 2, 9});
    }
    auto start = car->Position();
    auto push = [&](Key key, std::chrono::milliseconds length) {
        Input::Current().Press(key);
        Pass(length);
        Input::Current().Release(key);
    };
    push(Key::W, 8s);
    EXPECT_LT((car->Position() - start).Length(), 2) << "he may want to push something down";
    EXPECT_THAT(told, testing::IsEmpty());
    push(Key::S, 3s);
    EXPECT_GT((car->Position() - start).Length(), 10);
    EXPECT_THAT(told, testing::ElementsAre("towed"));
}

/// One driver presses a pedal for a second, waits for two, and tries the other direction. Another one rocks
/// the vehicle to and fro.
TEST_F(DrivingTest, WhoTriesInVainIsSetFreeHoweverHeTries) {
    struct Manner {
        std::chrono::milliseconds press, pause;
        float soonest, latest;  // seconds
    };
    for (auto& manner : {Manner{1000ms, 2000ms, 12, 18}, Manner{400ms, 100ms, 4, 8}}) {
        for (std::string kind : {"Sedan", "Van", "Bus", "Scooter", "Truck", "Excavator", "Bulldozer"}) {
            SCOPED_TRACE(Format("{0}, {1} ms", kind, manner.press.count()));
            ASSERT_NO_FATAL_FAILURE(Take(kind));
            auto walls = WallIn();
            auto start = car->Position();
            std::chrono::duration<float> seconds{0};
            for (auto key = Key::W; (car->Position() - start).Length() < 3 && seconds < 30s;
                 key = key == Key::W ? Key::S : Key::W) {
                Input::Current().Press(key);
                Pass(manner.press);
                Input::Current().Release(key);
                Pass(manner.pause);
                seconds += manner.press + manner.pause;
            }
            EXPECT_GE(seconds.count(), manner.soonest);
            EXPECT_LE(seconds.count(), manner.latest);
            walls->DestroyNow();
        }
    }
}

/// Covers trees, which fall when a vehicle hits them at speed, and heaps.
TEST_F(DrivingTest, NothingThatGivesWayHoldsWhoPushesFromAStand) {
    for (std::string name : {"tree", "palm", "pile"}) {
        SCOPED_TRACE(name);
        ASSERT_NO_FATAL_FAILURE(Take("Sedan"));
        auto colliders = World::Current().FindAll<Collider>();
        auto found = std::ranges::find(colliders, name, [](auto each) { return each->Owner().Name(); });
        ASSERT_NE(found, colliders.end());
        auto& thing = (*found)->Owner();
        thing.SetPosition(car->Position() + Vector3{0, 0, 2.6f + (*found)->WorldExtent().Size().z / 2});
        thing.SetRotation({});
        Input::Current().Press(Key::W);
        Pass(5s);
        Input::Current().Release(Key::W);
        EXPECT_GT(car->Position().z, 25);
        EXPECT_TRUE(thing.Find<Body>() || thing.LocalScale().y < 0.5f) << "it still stands";
        thing.Destroy();
    }
}

TEST_F(DrivingTest, WhoStepsOutOfARollingCarIsNotRunOver) {
    ASSERT_NO_FATAL_FAILURE(Take("Sedan"));
    SpeedUp(12);
    Input::Current().Release(Key::W);
    Player::Instance->Get()->playerInteraction->GetOutVehicle();
    Pass(1s);
    EXPECT_LT(Speed(), 1);
}

/// While he sits in the vehicle, its camera shows something beside the road.
TEST_F(DrivingTest, WhoGetsOutLooksInTheSameDirectionAsBefore) {
    auto beside = Place("Beside the road", {30, 1, 0}, {1, 1, 1});
    for (std::string kind : {"Excavator", "Sedan"}) {
        SCOPED_TRACE(kind);
        ASSERT_NO_FATAL_FAILURE(Take(kind));
        CameraFollow::Ins->Get()->SetTemporaryLookAt(beside, 10);
        Pass(1s);
        auto before = ViewHeading();
        EXPECT_GT(before, 45);
        Player::Instance->Get()->playerInteraction->GetOutVehicle();
        for (int i = 0; i < 150; ++i) {
            Pass(20ms);
            ASSERT_NEAR(std::remainder(ViewHeading() - before, 360.0f), 0, 3);
        }
        EXPECT_FALSE(Player::Instance->Get()->playerInteraction->ride.IsOn());
    }
}

TEST_F(DrivingTest, TheViewStaysWhenHeJumpsOutAndGetsUp) {
    ASSERT_NO_FATAL_FAILURE(Take("Sedan"));
    SpeedUp(40);
    Input::Current().Release(Key::W);
    auto& player = *Player::Instance->Get();
    auto before = ViewHeading();
    player.playerInteraction->GetOutVehicle();
    Pass(1s);
    ASSERT_FALSE(player.healthModule->IsStanding());
    for (int i = 0; i < 400; ++i) {
        Pass(20ms);
        ASSERT_NEAR(std::remainder(ViewHeading() - before, 360.0f), 0, 3);
    }
    EXPECT_TRUE(player.healthModule->IsStanding());
    EXPECT_NEAR(std::remainder(player.Owner().Rotation().ToEuler().y - before, 360.0f), 0, 3)
        << "he turns to where he looks";
}

TEST_F(DrivingTest, CratesAndBinsFlyAndHarmNobodysCar) {
    ASSERT_NO_FATAL_FAILURE(Take("Sedan"));
    SpeedUp(60);
    auto speed = Speed();
    auto things = World::Current().FindAll<KinematicRigidbodyController>();
    ASSERT_GT(things.size(), 20u);
    for (size_t i = 0; i < 3; ++i)
        things[i]->Owner().SetPosition(car->Position() + Vector3{0, 0.6f, 15 + 3 * static_cast<float>(i)});
    Pass(1500ms);
    EXPECT_FALSE(things[0]->Rigid()->IsKinematic());
    EXPECT_GT(Speed(), speed - 12);
    EXPECT_EQ(car->Find<VehicleHealth>()->currentHealth, 100);
    Input::Current().Release(Key::W);
}

TEST_F(DrivingTest, ACrashNeitherJerksThePictureNorLeadsItIntoTheWall) {
    ASSERT_NO_FATAL_FAILURE(Take("Sedan"));
    SpeedUp(80);
    auto wall = World::Current().CreateInactive("Wall");
    wall->SetPosition(car->Position() + Vector3{0, 2, 25});
    wall->Add<Collider>()->size = {40, 4, 1};
    wall->SetActive(true);
    auto camera = CameraManager::Ins->Get()->GetActiveCamera();
    for (int i = 0; i < 100; ++i) {
        auto before = camera->fieldOfView;
        Pass(20ms);
        ASSERT_NEAR(camera->fieldOfView, before, 2);
    }
    EXPECT_LT(Speed(), 5);

    // When the car reverses, the camera looks from the wall's side, not from behind the wall.
    Input::Current().Release(Key::W);
    Input::Current().Press(Key::S);
    for (int i = 0; i < 100; ++i) {
        Pass(20ms);
        ASSERT_LT(camera->Owner().Position().z, wall->Position().z - 0.5f);
    }
}

/// Measures the camera's movement relative to the car.
TEST_F(DrivingTest, TheCameraNeverJumpsBesideShops) {
    auto& camera = CameraManager::Ins->Get()->vehicleCamera->Owner();
    for (auto [aside, speed] : {std::pair{1.3f, 60.0f}, {1.3f, 15.0f}, {2.2f, 60.0f}, {2.2f, 15.0f}}) {
        SCOPED_TRACE(Format("{0} m beside the middle, {1} km/h", aside, speed));
        ASSERT_NO_FATAL_FAILURE(Take("Sedan"));
        SpeedUp(speed);
        auto first = car->Position().z + 15;
        std::vector<Ref<SceneObject>> shops;
        for (auto along : {first, first + 12, first + 24}) {
            shops.push_back(Place("Shop", {aside + 4.5f, 2, along}, {9, 4, 8}));
            shops.push_back(Place("Awning", {aside - 0.6f, 2.2f, along}, {1.3f, 0.7f, 8}));
        }
        auto seen = [&] { return car->Rotation().Inverse() * (camera.Position() - car->Position()); };
        for (auto before = seen(); car->Position().z < first + 45; before = seen()) {
            Pass(20ms);
            ASSERT_LT((seen() - before).Length(), 0.35f) << car->Position().z;
            if (Speed() > speed) Input::Current().Release(Key::W);
            if (Speed() < speed - 5) Input::Current().Press(Key::W);
        }
        Input::Current().Release(Key::W);
        for (auto& shop : shops) shop->Destroy();
    }
}

TEST_F(DrivingTest, ATapAtSpeedChangesTheLane) {
    ASSERT_NO_FATAL_FAILURE(Take("Sedan"));
    SpeedUp(80);
    auto start = car->Position();
    auto tap = Turn(Key::D, 0.15f);
    EXPECT_GT(tap.held + tap.later, 1);
    EXPECT_LT(tap.held + tap.later, 12);
    EXPECT_GT(car->Position().x - start.x, 1.5f);
    EXPECT_LT(car->Position().x - start.x, 7);
}

TEST_F(DrivingTest, HedgesPlantersAndWireLetCarsThroughAndTreesFastOnes) {
    for (std::string name : {"hedge", "flower_bed", "fence_wire", "bench", "tree", "palm"}) {
        SCOPED_TRACE(name);
        ASSERT_NO_FATAL_FAILURE(Take("Sedan"));
        auto colliders = World::Current().FindAll<Collider>();
        auto found = std::ranges::find(colliders, name, [](auto each) { return each->Owner().Name(); });
        ASSERT_NE(found, colliders.end());
        auto& thing = (*found)->Owner();
        thing.SetPosition(car->Position() + Vector3{0, 0.5f, 25});
        thing.SetRotation({});
        SpeedUp(40);
        Pass(2s);
        EXPECT_GT(car->Position().z, 35);
        EXPECT_GT(Speed(), 40);
        EXPECT_EQ(car->Find<VehicleHealth>()->currentHealth, 100);
        Input::Current().Release(Key::W);
    }
}

/// Covers hits at speed and from a stand. The fallen board lies on the ground and holds nobody.
TEST_F(DrivingTest, ABillboardFallsForWhoMeetsOneOfItsPosts) {
    for (auto distance : {4.0f, 25.0f}) {
        SCOPED_TRACE(distance);
        ASSERT_NO_FATAL_FAILURE(Take("Sedan"));
        auto colliders = World::Current().FindAll<Collider>();
        auto isBoard = [](auto each) { return each->Owner().Name() == "billboard" && !each->AttachedTo(); };
        auto found = std::ranges::find_if(colliders, isBoard);
        ASSERT_NE(found, colliders.end());
        auto& board = (*found)->Owner();
        board.SetPosition(car->Position() + Vector3{2, 4.3f, distance});
        board.SetRotation({});
        Input::Current().Press(Key::W);
        Pass(6s);
        Input::Current().Release(Key::W);
        EXPECT_GT(car->Position().z, 35);
        EXPECT_LT(board.Position().y, 203) << "it still stands";
        EXPECT_GT(board.Position().y, 199.9f) << "it sank";
    }
}

TEST_F(DrivingTest, NobodyStopsACarThatPushes) {
    ASSERT_NO_FATAL_FAILURE(Take("Sedan"));
    auto person = World::Current().Copy(*Resources::Current().LoadTemplate("People/Pedestrian"));
    person->SetPosition(car->Position() + Vector3{0, 0, 3});
    person->SetActive(true);
    Pass(200ms);
    // Kinematic, so that only the test moves him.
    person->Find<Body>()->SetKinematic(true);
    Input::Current().Press(Key::W);
    Pass(3s);
    EXPECT_GT(car->Position().z, 12);
    EXPECT_EQ(person->Find<Health>()->currentHealth, person->Find<Health>()->maxHealth);
    Input::Current().Release(Key::W);
}

TEST_F(DrivingTest, WhatLiesOnItsSideOrStandsInWaterComesBackToARoad) {
    auto& map = CityMap::Current();
    auto isOnRoad = [&] {
        return std::ranges::any_of(map.lanes, [&](auto& lane) {
            return std::ranges::any_of(lane.points,
                                       [&](auto& point) { return (point - car->Position()).Length() < 25; });
        });
    };
    for (auto isInWater : {false, true}) {
        ASSERT_NO_FATAL_FAILURE(Take("Delivery"));
        Player::Instance->Get()->playerInteraction->GetOutVehicle();
        Pass(2s);
        car->SetPosition(isInWater ? Vector3{-260, map.bed + 0.5f, -76} : Vector3{-150, 2, 40});
        if (!isInWater) car->SetRotation(Quaternion::FromEuler({0, 0, 180}));
        Pass(8s);
        EXPECT_GT((car->Rotation() * Vector3{0, 1, 0}).y, 0.9f);
        EXPECT_GT(car->Position().y, map.water);
        EXPECT_TRUE(isOnRoad());
    }
}

/// The player stops just before he touches things, but they must still be told of the contact.
TEST_F(DrivingTest, WhatThePlayerWalksIntoHearsOfHim) {
    auto& player = *Player::Instance->Get();
    auto& world = World::Current();
    auto walk = [&](SceneObject& into) {
        into.SetPosition({0, 200, 3});
        into.SetActive(true);
        player.Teleport({0, 200.1f, 0});
        player.Owner().SetRotation({});
        Pass(500ms);
        Input::Current().Press(Key::W);
        Pass(2s);
        Input::Current().Release(Key::W);
    };

    Take("Sedan");
    player.playerInteraction->GetOutVehicle();
    Pass(3s);
    car->Find<CarController>()->stopOnCollisionWithPlayer = true;
    car->SetRotation(Quaternion::FromEuler({0, 90, 0}));
    walk(*car);
    EXPECT_TRUE(car->Find<CarController>()->stopCar);
    car->Destroy();

    auto prop = Place("Prop", {}, {1, 2, 1});
    auto loose = prop->Add<KinematicRigidbodyController>();
    loose->addRigidbody = true;
    loose->activateLayerMask = 1u << player.Owner().Layer();
    walk(*prop);
    ASSERT_TRUE(loose->Rigid());
    EXPECT_FALSE(loose->Rigid()->IsKinematic());
    prop->Destroy();

    auto wheel = Place("Wheel", {}, {9, 2, 1});
    wheel->Add<VehicleWheel>();
    walk(*wheel);
    EXPECT_GT(player.Owner().Position().z, 4) << "it lets him through";
    wheel->Destroy();

    auto dog = world.Copy(*Resources::Current().LoadTemplate("People/Dog"));
    for (auto collider : dog->FindAll<Collider>()) {
        // A zone would notice the player before he touches the dog.
        if (collider->isZone) collider->Destroy();
    }
    walk(*dog);
    EXPECT_TRUE(dog->Find<AnimalController>()->scared);
}

}  // namespace
}  // namespace Game
