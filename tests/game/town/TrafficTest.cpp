#include <array>
#include <map>
#include <set>

#include "game/base/LayerMasks.h"
#include "game/world/bots/SpawnNPC.h"
#include "game/world/bots/TrafficCar.h"
#include "game/world/bots/TrafficController.h"
#include "game/world/city/CityMap.h"
#include "game/world/city/TrafficLights.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleController.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/physics/Physics.h"
#include "platform/resources/Resources.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

class TrafficTest : public TownTest {
protected:
    ~TrafficTest() override { EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty()); }
    using TownTest::Pass;
    void Pass(float seconds) { Pass(std::chrono::duration<double>(seconds)); }
    void Open(const std::string& scene) {
        ASSERT_TRUE(app.Start(scene));
        Pass(1);
    }
    /// Opens the city and takes all cars except the first `kept` off its streets.
    void OpenEmptyStreets(size_t kept = 0) {
        ASSERT_NO_FATAL_FAILURE(Open("Workbench/Drive"));
        traffic = TrafficController::Instance->Get();
        traffic->count = 0;
        cars = World::Current().FindAll<TrafficCar>();
        for (size_t i = kept; i < cars.size(); ++i) cars[i]->MoveToPool();
    }
    /// Index of the lane that begins at this place and isn't part of a junction.
    static int32_t LaneFrom(const Vector3& start) {
        auto& lanes = CityMap::Current().lanes;
        auto lane = std::ranges::find_if(
            lanes, [&](auto& each) { return each.junction < 0 && (each.points[0] - start).Length() < 1; });
        EXPECT_NE(lane, lanes.end());
        return static_cast<int32_t>(lane - lanes.begin());
    }

    TrafficController* traffic = nullptr;
    std::vector<TrafficCar*> cars;
};

TEST_F(TrafficTest, WaitsAtRedLightsAndForThePlayer) {
    ASSERT_NO_FATAL_FAILURE(Open("Workbench/Cars"));
    // This lane leads west along z = 47.
    auto& lane = World::Current().FindAny<TrafficController>()->lanes[1];
    lane.phase = lane.junction = 0;
    auto line = lane.points[0].x;
    std::map<TrafficCar*, float> before;
    int onGreen = 0, onRed = 0;
    std::array<int, 2> standing{}, driving{};  // how often cars were seen without and with brake lights
    for (int i = 0; i < 400; ++i) {
        Pass(0.2f);
        auto isRed = TrafficLights::Now(lane) == TrafficLight::Red;
        for (auto car : World::Current().FindAll<TrafficCar>()) {
            auto isLit = car->Find<VehicleController>()->brakeLights->IsActive();
            ++(car->Velocity().Length() < 0.1f ? standing : driving)[isLit];
            auto place = car->Owner().Position();
            auto last = std::exchange(before[car], place.x);
            if (std::abs(place.z - 47) > 2 || last <= line || place.x > line || last - place.x > 5) continue;
            isRed ? ++onRed : ++onGreen;
        }
    }
    EXPECT_GT(onGreen, 2);
    EXPECT_EQ(onRed, 0);
    EXPECT_GT(standing[1], 10 * standing[0]);
    EXPECT_GT(driving[0], 3 * driving[1]);
    EXPECT_GT(driving[1], 0);

    lane.phase = -1;
    auto& player = *Player::Instance->Get();
    const Vector3 onTheStreet{-45, 0.1f, 47};
    auto isFree = [&] {
        return std::ranges::none_of(World::Current().FindAll<TrafficCar>(), [&](auto car) {
            return (car->Owner().Position() - onTheStreet).Length() < 15;
        });
    };
    for (int i = 0; i < 200 && !isFree(); ++i) Pass(0.2f);
    player.Teleport(onTheStreet);
    Pass(0.2f);
    auto place = player.Owner().Position();
    Pass(25);
    EXPECT_LT((player.Owner().Position() - place).Length(), 0.3f);

    // When he steps aside, the car gives him time to get in.
    auto cars = World::Current().FindAll<TrafficCar>();
    auto away = [&](auto car) { return (car->Owner().Position() - place).Length(); };
    auto& car = (*std::ranges::min_element(cars, {}, away))->Owner();
    auto stop = car.Position();
    player.Teleport(onTheStreet - Vector3{0, 0, 4});
    Pass(2.5f);
    EXPECT_LT((car.Position() - stop).Length(), 0.3f);
    Pass(5);
    EXPECT_GT((car.Position() - stop).Length(), 5);
}

TEST_F(TrafficTest, WhatIsShotLeavesTheTrafficAndIsHarmed) {
    ASSERT_NO_FATAL_FAILURE(Open("Workbench/Cars"));
    auto cars = World::Current().FindAll<TrafficCar>();
    auto hit = std::ranges::find_if(cars, &TrafficCar::IsDriving);
    ASSERT_NE(hit, cars.end());
    auto place = (*hit)->Owner().Position();
    Ref<VehicleHealth> health = VehicleHealth::Harmed((*hit)->Owner());
    ASSERT_TRUE(health);
    EXPECT_FALSE((*hit)->IsDriving());
    EXPECT_FALSE(VehicleHealth::Harmed((*hit)->Owner())) << "each collider is hit, but there is only one car";
    EXPECT_LT((health->Owner().Position() - place).Length(), 0.5f);
    Pass(0.2f);
    health->TakeDamage(100, true, true);
    EXPECT_TRUE(health->isVehicleDestroyed);
}

TEST_F(TrafficTest, GoesRoundThePlayersCar) {
    ASSERT_NO_FATAL_FAILURE(Open("Workbench/Cars"));
    auto& driver = *Player::Instance->Get()->playerInteraction;
    auto cars = World::Current().FindAll<VehicleSync>();
    driver.GetInVehicle(*std::ranges::find_if(cars, [](auto car) { return !car->_seats[0].Player(); }));
    Pass(4);
    auto car = driver._myVehicle();
    ASSERT_TRUE(car);
    const Vector3 onTheStreet{0, 0.3f, 47};  // the traffic of this street goes west
    for (int i = 0; i < 200 && !Physics::Current().Within(onTheStreet, 15, MaskOf("Vehicles")).empty(); ++i)
        Pass(0.2f);
    car->Owner().SetPosition(onTheStreet);
    car->Owner().SetRotation(Quaternion::LookAlong({-1, 0, 0}));
    car->Find<Body>()->SetVelocity({});
    Pass(1);
    auto place = car->Owner().Position();
    std::set<TrafficCar*> behind, past;
    for (int i = 0; i < 400; ++i) {
        Pass(0.2f);
        for (auto each : World::Current().FindAll<TrafficCar>()) {
            auto at = each->Owner().Position();
            if (std::abs(at.z - 47) > 5 || std::abs(at.x) > 25) continue;
            if (at.x > 5) behind.insert(each);
            if (at.x < -8 && behind.contains(each)) past.insert(each);
        }
    }
    EXPECT_LT((car->Owner().Position() - place).Length(), 0.3f);
    EXPECT_GT(past.size(), 2u);

    // When he drives on meanwhile, the car that overtakes him returns to its lane.
    TrafficCar* beside = nullptr;
    for (int i = 0; i < 200 && !beside; ++i) {
        Pass(0.2f);
        for (auto each : World::Current().FindAll<TrafficCar>()) {
            auto at = each->Owner().Position();
            if (at.z < 45 && at.z > 44 && at.x > 4 && at.x < 10) beside = each;
        }
    }
    ASSERT_TRUE(beside);
    car->Owner().SetPosition({-50, 0.3f, 47});
    Pass(3);
    EXPECT_NEAR(beside->Owner().Position().z, 47, 1);
}

TEST_F(TrafficTest, GoesRoundACarThatStandsInABendOrBeforeAJunction) {
    ASSERT_NO_FATAL_FAILURE(OpenEmptyStreets());
    struct Stand {
        Vector3 laneStart;  ///< the lane's first point
        size_t at;          ///< index of the lane's point where the car stands
        bool hasDriver;
    };
    const Stand stands[] = {{{-49.7f, 7.2f, 375.2f}, 3, false},
                            {{85, 1.05f, 214.6f}, 7, false},  // in a bend to the left
                            {{-145.6f, 0, -116.9f}, 4, false},
                            {{-145.6f, 0, -116.9f}, 4, true}};
    for (auto& [laneStart, at, hasDriver] : stands) {
        auto lane = LaneFrom(laneStart);
        auto& points = traffic->Lane(lane).points;
        auto place = points[at];
        Player::Instance->Get()->Teleport(place + Vector3{0, 1, 25});
        auto parked = World::Current().Copy(*Resources::Current().LoadTemplate("Game/Vehicles/Pickup"));
        parked->SetPosition(place + Vector3{0, 0.3f, 0});
        parked->SetRotation(Quaternion::LookAlong(points[at + 1] - place));
        parked->SetActive(true);
        if (hasDriver) cars[0]->SeatDriver(*parked->Find<VehicleSync>());
        Pass(1);
        cars[0]->Drive(*traffic, lane, at - 3);
        auto ahead = Normalized(points[at + 1] - place);
        auto isPast = [&] { return Dot(cars[0]->Owner().Position() - place, ahead) > 5; };
        for (int i = 0; i < 60 && !isPast(); ++i) Pass(1);
        EXPECT_TRUE(isPast()) << place.x << hasDriver;
        EXPECT_LT((parked->Position() - place).Length(), 0.5f) << place.x << hasDriver;
        parked->Destroy();
    }
}

TEST_F(TrafficTest, GoesRoundACarOfTheTrafficThatLiesOnItsRoof) {
    ASSERT_NO_FATAL_FAILURE(OpenEmptyStreets(3));
    traffic->SetEnabled(false);  // it would remove overturned cars that the camera doesn't see
    auto lane = LaneFrom({-145.6f, 0, -116.9f});
    auto& points = traffic->Lane(lane).points;
    auto place = points[4];
    Player::Instance->Get()->Teleport(place + Vector3{0, 1, 25});
    cars[1]->Drive(*traffic, lane, 4);
    auto& wreck = cars[1]->Owner();
    // Another car lies in the junction ahead, where it was about to turn into this street.
    auto& lanes = traffic->Lanes();
    auto junction = traffic->Lane(traffic->Lane(lane).next[0]).junction;
    auto into = std::ranges::find_if(lanes, [&](auto& each) {
        return each.junction == junction && (each.points.back() - points.back()).Length() < 6;
    });
    ASSERT_NE(into, lanes.end());
    cars[2]->Drive(*traffic, static_cast<int32_t>(into - lanes.begin()), 1);
    for (auto car : {cars[1], cars[2]}) {
        car->Owner().SetPosition(car->Owner().Position() + Vector3{0, 1.4f, 0});
        car->Owner().SetRotation(car->Owner().Rotation() * Quaternion::FromEuler({0, 0, 180}));
        car->Find<Body>()->SetVelocity({});
    }
    Pass(1);
    cars[0]->Drive(*traffic, lane, 1);
    auto ahead = Normalized(points[5] - place);
    auto isPast = [&] { return Dot(cars[0]->Owner().Position() - place, ahead) > 5; };
    for (int i = 0; i < 60 && !isPast(); ++i) Pass(1);
    EXPECT_TRUE(isPast());
    EXPECT_TRUE(cars[1]->IsDriving());
    EXPECT_TRUE(cars[2]->IsDriving());
    EXPECT_LT((wreck.Position() - place).Length(), 2);
}

/// One car overtakes a parked one, and the other has just turned into the street.
TEST_F(TrafficTest, CarsThatMeetBesideAnObstacleMakeRoom) {
    ASSERT_NO_FATAL_FAILURE(OpenEmptyStreets());
    auto lane = LaneFrom({-145.6f, 0, -116.9f});
    auto& lanes = traffic->Lanes();
    auto& points = traffic->Lane(lane).points;
    auto place = points[4], ahead = Normalized(points[5] - place), left = Vector3{-ahead.z, 0, ahead.x};
    auto opposite = std::ranges::find_if(lanes, [&](auto& each) {
        return each.junction < 0 && (each.points.back() - points.front()).Length() < 6;
    });
    ASSERT_NE(opposite, lanes.end());
    Player::Instance->Get()->Teleport(place + Vector3{0, 1, 25});
    auto parked = World::Current().Copy(*Resources::Current().LoadTemplate("Game/Vehicles/Pickup"));
    parked->SetPosition(place + Vector3{0, 0.3f, 0});
    parked->SetRotation(Quaternion::LookAlong(ahead));
    parked->SetActive(true);
    cars[0]->Drive(*traffic, lane, 4);
    cars[1]->Drive(*traffic, static_cast<int32_t>(opposite - lanes.begin()), 1);
    cars[0]->Owner().SetPosition(place + left * 3.4f - ahead * 5);
    cars[1]->Owner().SetPosition(place + left * 3.6f + ahead * 4);
    for (auto car : {cars[0], cars[1]}) car->Find<Body>()->SetVelocity({});
    Pass(20);
    EXPECT_GT(Dot(cars[0]->Owner().Position() - place, ahead), 15);
    EXPECT_LT(Dot(cars[1]->Owner().Position() - place, ahead), -15);
}

/// The first car needs room to get round the parked one: those behind it must reverse, too, but not into the
/// player.
TEST_F(TrafficTest, AQueueCloseBehindAParkedCarGetsRoundIt) {
    ASSERT_NO_FATAL_FAILURE(OpenEmptyStreets());
    auto lane = LaneFrom({-145.6f, 0, -116.9f});
    auto& points = traffic->Lane(lane).points;
    auto place = points[4], ahead = Normalized(points[5] - place);
    auto& player = *Player::Instance->Get();
    auto behind = place - ahead * 24;
    player.Teleport(behind);
    auto parked = World::Current().Copy(*Resources::Current().LoadTemplate("Game/Vehicles/Pickup"));
    parked->SetPosition(place + Vector3{0, 0.3f, 0});
    parked->SetRotation(Quaternion::LookAlong(ahead));
    parked->SetActive(true);
    for (size_t i = 0; i < 3; ++i) {
        cars[i]->Drive(*traffic, lane, 1);
        cars[i]->Owner().SetPosition(place - ahead * (6.5f * static_cast<float>(i + 1)));
        cars[i]->Owner().SetRotation(Quaternion::LookAlong(ahead));
        cars[i]->Find<Body>()->SetVelocity({});
    }
    Pass(30);
    EXPECT_GT(Dot(cars[0]->Owner().Position() - place, ahead), 10);
    EXPECT_LT((player.Owner().Position() - behind).Length(), 0.5f);
}

TEST_F(TrafficTest, DrivesOnAfterACrashTurnedItBeforeAJunction) {
    ASSERT_NO_FATAL_FAILURE(OpenEmptyStreets());
    auto lane = LaneFrom({-145.6f, 0, -116.9f});
    auto place = traffic->Lane(lane).points[4];
    Player::Instance->Get()->Teleport(place + Vector3{0, 1, 25});
    cars[0]->Drive(*traffic, lane, 4);
    cars[0]->Owner().SetRotation(cars[0]->Owner().Rotation() * Quaternion::FromEuler({0, 100, 0}));
    Pass(40);
    EXPECT_GT((cars[0]->Owner().Position() - place).Length(), 15);
}

TEST_F(TrafficTest, FlowsInTheCity) {
    ASSERT_NO_FATAL_FAILURE(Open("Workbench/Drive"));
    struct Trip {
        Ref<TrafficCar> car;
        Vector3 last;
        float metres = 0;
    };
    std::vector<Trip> trips;
    for (auto car : World::Current().FindAll<TrafficCar>()) trips.push_back({car, car->Owner().Position()});
    ASSERT_GT(trips.size(), 20u);
    for (int second = 0; second < 90; ++second) {
        Pass(1);
        for (auto& trip : trips) {
            auto way = (trip.car->Owner().Position() - trip.last).Length();
            if (way < 30) trip.metres += way;  // a longer way means that the car was moved elsewhere
            trip.last = trip.car->Owner().Position();
        }
    }
    int slow = 0, overturned = 0;
    for (auto& trip : trips) {
        slow += trip.metres < 60;
        overturned += trip.car->IsDriving() && (trip.car->Owner().Rotation() * Vector3{0, 1, 0}).y < 0.5f;
        RecordProperty("metres", std::to_string(trip.metres));
    }
    EXPECT_LE(slow, 5);
    EXPECT_EQ(overturned, 0);
}

TEST_F(TrafficTest, IsThereAtOnceWhereverThePlayerJumps) {
    ASSERT_NO_FATAL_FAILURE(Open("Workbench/Drive"));
    auto& player = *Player::Instance->Get();
    player.Teleport(CityMap::Current().Place("garage")->at);
    Pass(0.04f);
    auto isNear = [&](auto car) {
        return (car->Owner().Position() - player.Owner().Position()).Length() < 170;
    };
    EXPECT_GT(std::ranges::count_if(World::Current().FindAll<TrafficCar>(), isNear), 20);
}

/// The road leads uphill from a junction without traffic lights to a turning circle.
TEST_F(TrafficTest, NeverJamsTheRoadToTheLighthouse) {
    constexpr int Seconds = 90, Patience = 45;
    constexpr float SamePlace = 10;
    ASSERT_NO_FATAL_FAILURE(Open("Town"));
    World::Current().FindAny<SpawnNPC>()->Owner().SetActive(false);
    Player::Instance->Get()->Teleport({-210, 0.6f, 352});
    struct Stand {
        Vector3 place;
        int since = 0;
    };
    std::map<TrafficCar*, Stand> stands;
    int onTheHill = 0, standing = 0, jammed = 0;
    for (int second = 0; second < Seconds; ++second) {
        Pass(1);
        for (auto car : World::Current().FindAll<TrafficCar>()) {
            auto place = car->Owner().Position();
            auto& stand = stands[car];
            if (!car->IsDriving() || (place - stand.place).Length() > SamePlace) stand = {place, second};
            jammed += second - stand.since > Patience;
            if (place.x < -265 || place.x > -225 || place.z < 340) continue;
            ++onTheHill;
            standing += car->Velocity().Length() < 0.5f;
        }
    }
    EXPECT_GT(onTheHill, 20);
    EXPECT_LT(standing, onTheHill / 4);
    EXPECT_LT(jammed, 30);  // seconds, summed over all cars
}

/// Both directions have a green light: one car turns left, and three come towards it and go straight on.
TEST_F(TrafficTest, WhoTurnsLeftLetsOthersPass) {
    ASSERT_NO_FATAL_FAILURE(Open("Workbench/Drive"));
    const Vector3 junction{-35.5f, 0, 57};
    auto& traffic = *TrafficController::Instance->Get();
    auto cars = World::Current().FindAll<TrafficCar>();
    traffic.count = 0;
    for (size_t i = 4; i < cars.size(); ++i) cars[i]->MoveToPool();
    Player::Instance->Get()->Teleport({-60, 0.3f, 40});
    auto& lanes = traffic.lanes = CityMap::Current().lanes;
    auto nearest = [&](const Vector3& end) {
        auto away = [&](auto& lane) {
            return lane.junction >= 0 ? 1000 : (lane.points.back() - end).Length();
        };
        return static_cast<int32_t>(std::ranges::min_element(lanes, {}, away) - lanes.begin());
    };
    auto goOnTo = [&](int32_t from, const Vector3& end) {
        auto away = [&](int32_t next) { return (lanes[size_t(next)].points.back() - end).Length(); };
        auto& next = lanes[size_t(from)].next;
        next = {*std::ranges::min_element(next, {}, away)};
        return next[0];
    };
    auto fromNorth = nearest({-38, 0, 69}), fromSouth = nearest({-32, 0, 45.5f});
    auto turn = goOnTo(fromNorth, {-27, 0, 56});
    goOnTo(fromSouth, {-33.6f, 0, 65.4f});
    while (TrafficLights::Now(lanes[size_t(turn)]) != TrafficLight::Red) Pass(0.1f);
    while (TrafficLights::Now(lanes[size_t(turn)]) == TrafficLight::Red) Pass(0.1f);
    cars[0]->Drive(traffic, fromNorth, lanes[size_t(fromNorth)].points.size() - 2);
    for (size_t i = 1; i <= 3; ++i)
        cars[i]->Drive(traffic, fromSouth, lanes[size_t(fromSouth)].points.size() - 1 - i);
    Pass(30);
    for (size_t i = 0; i <= 3; ++i) EXPECT_GT((cars[i]->Owner().Position() - junction).Length(), 20) << i;
}

}  // namespace
}  // namespace Game
